// The light of a lamp that moves, on the ground.
#include "look/Halo.glsl"
#pragma Blend Brighten
