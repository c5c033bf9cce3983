// A bell curve along one line; each sample lies between two texels and takes both.
#include "lib/Filter.glsl"

uniform vec2 _Parameter;  // one step

#ifndef VERTEX
vec4 Pair(float steps) { return texture(_MainTex, uv + _Parameter * steps) + texture(_MainTex, uv - _Parameter * steps); }

void main() {
#ifdef FEW_SAMPLES
    pixel = texture(_MainTex, uv) * .294 + Pair(2.) * .353;
#else
    pixel = texture(_MainTex, uv) * .228 + Pair(1.385) * .316 + Pair(3.231) * .07;
#endif
}
#endif
