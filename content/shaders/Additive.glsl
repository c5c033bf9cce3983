// Unlit, but added to what is there.
#include "Unlit.glsl"
#pragma Blend Additive
