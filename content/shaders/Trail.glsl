// A ribbon with soft edges.
#pragma Blend Alpha
#pragma Cull Off
#pragma Depth Test
#pragma Queue 3000
#include "lib/Mesh.glsl"

uniform vec4 _Color = vec4(1);

SHARED float across;
SHARED vec4 color;

#ifdef VERTEX
void main() {
    across = Uv.y * 2. - 1.;
    color = Premultiplied(Color * _Color);
    gl_Position = ClipPosition();
}
#else
void main() { pixel = color * (1. - smoothstep(.4, 1., abs(across))); }
#endif
