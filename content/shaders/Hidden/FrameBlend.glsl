// The last frame over this one.
#include "Unlit.glsl"
#pragma Depth Off
