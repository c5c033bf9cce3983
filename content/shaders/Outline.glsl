// A line mesh in one colour between two dark edges, whatever the colours of its vertices.
#pragma Blend Alpha
#pragma Cull Off
#pragma Depth Test
#pragma Queue 3000
#include "lib/Mesh.glsl"

uniform vec4 _Color = vec4(.98, .87, .55, 1);
uniform vec4 _EdgeColor = vec4(.13, .09, .1, .7);
uniform float _Opacity = 1;

SHARED float across;  // from -1 to 1

#ifdef VERTEX
void main() {
    across = Uv.y * 2 - 1;
    gl_Position = ClipPosition();
}
#else
void main() {
    float softness = fwidth(across);
    float edge = clamp((abs(across) - .66) / softness + .5, 0, 1);
    pixel = mix(Premultiplied(_Color), Premultiplied(_EdgeColor) * _Color.a, edge) * clamp((1 - abs(across)) / softness + .5, 0, 1) * _Opacity;
}
#endif
