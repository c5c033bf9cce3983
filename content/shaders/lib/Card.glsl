// The picture of a card between its layers. A variant defines LAYERS, GLEAM or BREW before it includes this.
#include "lib/Widget.glsl"

uniform float _Seconds;
uniform sampler2D _BackgroundTex, _MidgroundTex, _ForegroundTex;
uniform float _BackgroundTexShown, _MidgroundTexShown, _ForegroundTexShown;
uniform vec4 _BackgroundOffset, _MidgroundOffset, _ForegroundOffset;
uniform vec4 _SpecColor = vec4(1, .93, .7, .45);
uniform vec4 _BrewGlowColor = vec4(.7, .91, .19, .5);

#ifndef VERTEX
vec4 Layer(sampler2D layer, vec4 offset, float isShown) { return textureLod(layer, fract(uv + offset.xy), 0) * isShown; }
vec4 Over(vec4 front, vec4 behind) { return front + behind * (1 - front.a); }

void main() {
    vec4 painted = Layer(_BackgroundTex, _BackgroundOffset, _BackgroundTexShown);
#ifdef LAYERS
    painted = Over(Layer(_MidgroundTex, _MidgroundOffset, _MidgroundTexShown), painted);
#endif
    painted = Over(texture(_MainTex, uv), painted);
#ifdef LAYERS
    painted = Over(Layer(_ForegroundTex, _ForegroundOffset, _ForegroundTexShown), painted);
#endif
#ifdef GLEAM
    float band = uv.x - uv.y * .5 + 1 - mod(_Seconds * 1.4, 6.);
    painted.rgb = mix(painted.rgb, _SpecColor.rgb * painted.a, _SpecColor.a * (1 - smoothstep(.04, .16, abs(band))));
#endif
#ifdef BREW
    float steam = (1 - smoothstep(0., .55 + .1 * sin(uv.x * 11 + _Seconds * 2), uv.y)) * (.8 + .2 * sin(_Seconds * 3));
    painted.rgb = mix(painted.rgb, _BrewGlowColor.rgb * painted.a, _BrewGlowColor.a * steam);
#endif
    pixel = Finish(painted);
}
#endif
