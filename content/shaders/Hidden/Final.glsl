// A camera's picture on its way to the screen, with every effect that is switched on.
#include "lib/Filter.glsl"

uniform vec2 _Texel;
uniform sampler2D _Blurred;
uniform float _BlurAmount;
uniform sampler2D _TiltShift_Blurred;
uniform float _TiltShift_BlurAmount;
uniform vec3 _SimpleDofParams;  // the focal distance, how soon it blurs, and the foreground's share
uniform sampler2D _Depth;
uniform vec2 _DepthRange;
uniform sampler2D _Lookup;

#ifndef VERTEX
// So many texels from here.
vec4 Near(int x, int y) {
#ifdef ENLARGED
    return texture(_MainTex, uv + vec2(x, y) * _Texel);
#else
    return texelFetch(_MainTex, clamp(ivec2(uv / _Texel), ivec2(1), ivec2(1. / _Texel) - 2) + ivec2(x, y), 0);
#endif
}

// In place of multisampling: finds which way an edge runs and smears along it.
vec4 Smeared() {
    vec4 left = Near(-1, 0), right = Near(1, 0), below = Near(0, -1), above = Near(0, 1);
    vec2 along = abs(vec2(below.g - above.g, right.g - left.g));
    along *= .62 / (length(along) + .03);
    return mix(mix(Near(0, 0), (left + right) / 2., along.x), (below + above) / 2., along.y);
}

float DistanceAt(vec2 at) { return _DepthRange.x * _DepthRange.y / mix(_DepthRange.y, _DepthRange.x, texture(_Depth, at).r); }

float Unfocused() {
    float focus = _SimpleDofParams.x > 0. ? _SimpleDofParams.x : DistanceAt(vec2(.5));
    float behind = DistanceAt(uv) / focus - 1.;
    return smoothstep(.25, 1.25, abs(behind) * _SimpleDofParams.y) * (behind < 0. ? _SimpleDofParams.z : 1.);
}

// The lookup is a row of 32 squares, one for each step of blue. Its nearest entry and the way from there cost a
// fraction of what filtering it would.
vec3 Graded(vec3 c) {
    vec3 nearest = floor(c * 31. + .5);
    return texelFetch(_Lookup, ivec2(nearest.r + nearest.b * 32., nearest.g), 0).rgb + (c - nearest / 31.);
}

// Where the picture is only copied, its own alpha must do: with a constant one, renderers without a GPU take red
// for blue.
void main() {
#ifdef SMEAR
    pixel = Smeared();
#else
    pixel = texture(_MainTex, uv);
#endif
#ifdef TILTSHIFT
    pixel = mix(pixel, texture(_TiltShift_Blurred, uv), Unfocused() * _TiltShift_BlurAmount);
#endif
#ifdef BLUR
    pixel = mix(pixel, texture(_Blurred, uv), _BlurAmount);
#endif
#ifdef CHROMATICA
#ifdef OPAQUE
    pixel = vec4(Graded(pixel.rgb), 1);  // spares working out what is opaque
#else
    pixel.rgb = Graded(min(pixel.rgb / max(pixel.a, .004), 1.)) * pixel.a;
#endif
#endif
}
#endif
