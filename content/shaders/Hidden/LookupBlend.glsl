// Two lookup textures of 16 steps as one of 32.
#include "lib/Filter.glsl"

uniform sampler2D _Chromatica_LookupTexFrom;
uniform sampler2D _Chromatica_LookupTexTo;
uniform float _Chromatica_BlendAmount;

#ifndef VERTEX
vec3 Look(sampler2D lookup, vec3 c) {
    float square = min(floor(c.b), 14.);
    vec2 at = (c.rg + .5 + vec2(square * 16., 0)) / vec2(256, 16);
    return mix(texture(lookup, at).rgb, texture(lookup, at + vec2(1. / 16., 0)).rgb, c.b - square);
}

void main() {
    ivec2 at = ivec2(gl_FragCoord.xy);
    vec3 c = vec3(at.x & 31, at.y, at.x >> 5) * (15. / 31.);
    pixel = vec4(mix(Look(_Chromatica_LookupTexFrom, c), Look(_Chromatica_LookupTexTo, c), _Chromatica_BlendAmount), 1);
}
#endif
