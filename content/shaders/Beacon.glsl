// Two beams of light that sweep around the middle of a quad.
#pragma Blend Additive
#pragma Cull Off
#pragma Depth Test
#pragma Queue 3000
#include "lib/Mesh.glsl"

uniform vec4 _MainColor = vec4(1);
uniform float _TimeOfDayBlend;

SHARED vec2 place;  // from -1 to 1, and turning with the beams, which lie along x

#ifdef VERTEX
void main() {
    float angle = Seconds * .45;
    place = mat2(cos(angle), sin(angle), -sin(angle), cos(angle)) * (Uv * 2. - 1.);
    gl_Position = ClipPosition();
}
#else
void main() {
    float along = abs(place.x), halfWidth = .02 + .17 * along;
    float light = (1. - smoothstep(.45, 1., abs(place.y) / halfWidth)) * (1. - smoothstep(0., 1., along));
    pixel = Premultiplied(vec4(_MainColor.rgb, _MainColor.a * _TimeOfDayBlend * light * .55));
}
#endif
