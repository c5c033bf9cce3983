// On a quad of two units: a hexagonal frame with a dark keyline, and a glow that fades towards the middle.
#pragma Blend Alpha
#pragma Cull Off
#pragma Depth Test
#pragma Queue 2600
#include "lib/Mesh.glsl"

uniform vec4 _HighlightColor = vec4(0);
uniform float _Opacity = 1;
uniform float _Fill = 1;
uniform float _Glow = 0;  // shines inwards and through what hides it, for the tile that is meant; what lies on it still shows

SHARED vec2 place;  // from the tile's centre, its corners along y

#ifdef VERTEX
void main() {
    place = Uv * 2 - 1;
    gl_Position = ClipPosition();
}
#else
const float Outer = .72, Inner = .655, Keyline = .024, Rounding = .12;

// How far out a point lies, as the distance from the centre to the sides of a rounded hexagon through it.
float Reach(vec2 p) {
    p = abs(p);
    float side = p.x, slope = dot(p, vec2(.5, .866));
    float overlap = max(Rounding - abs(side - slope), 0) / Rounding;
    return max(side, slope) + overlap * overlap * Rounding / 4;
}

void main() {
    float reach = Reach(place), softness = fwidth(reach);
    float fromFrame = abs(reach - (Outer + Inner) / 2) - (Outer - Inner) / 2;
    float glow = reach < Outer ? _Fill * mix(.12, .55, smoothstep(.25, Inner, reach)) : 0;
    if (reach < Outer) glow = mix(glow, mix(.24, 1, smoothstep(.28, Inner, reach)), _Glow * _Fill);
    vec4 color = vec4(_HighlightColor.rgb, 1);
    pixel = mix(color * glow, vec4(.13, .09, .1, 1) * .75, clamp((Keyline - fromFrame) / softness + .5, 0, 1));
    pixel = mix(pixel, color, clamp(.5 - fromFrame / softness, 0, 1)) * _HighlightColor.a * mix(_Opacity, 1, _Glow);
}
#endif
