// The haze beyond the floor's far edge, behind everything else.
#pragma Cull Off
#pragma Depth Test
#include "lib/Mesh.glsl"

#ifdef VERTEX
void main() { gl_Position = vec4(Position.xy * 2., 1, 1); }
#else
#include "lib/Develop.glsl"

void main() { pixel = vec4(Develop(Haze, Eye + HazePlane.xyz * 1e6), 1); }
#endif
