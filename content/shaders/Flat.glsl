// The material's colour and nothing else: fades and outlines.
#pragma Blend Alpha
#pragma Cull Off
#pragma Depth Test
#pragma Queue 3000
#include "lib/Mesh.glsl"

uniform vec4 _Color = vec4(1);

#ifdef VERTEX
void main() { gl_Position = ClipPosition(); }
#else
void main() { pixel = Premultiplied(_Color); }
#endif
