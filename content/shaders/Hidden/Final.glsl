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
float Brightness(ivec2 at) { return texelFetch(_MainTex, at, 0).g; }

// In place of multisampling: finds which way an edge runs and smears along it.
vec4 Smeared() {
    ivec2 size = textureSize(_MainTex, 0), at = clamp(ivec2(uv * size), ivec2(1), size - 2);
    vec2 along = vec2(Brightness(at - ivec2(0, 1)) - Brightness(at + ivec2(0, 1)), Brightness(at + ivec2(1, 0)) - Brightness(at - ivec2(1, 0)));
    along *= _Texel * .62 / (length(along) + .03);
    return (texture(_MainTex, uv + along) + texture(_MainTex, uv - along)) / 2.;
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
    pixel.rgb = Graded(min(pixel.rgb / max(pixel.a, .004), 1.)) * pixel.a;
#endif
}
#endif
