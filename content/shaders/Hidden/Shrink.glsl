// The mean of four samples.
#include "lib/Filter.glsl"

uniform vec2 _Parameter;  // from the middle to a sample

#ifndef VERTEX
void main() {
    vec2 other = _Parameter * vec2(1, -1);
    pixel = (texture(_MainTex, uv + _Parameter) + texture(_MainTex, uv - _Parameter) + texture(_MainTex, uv + other) + texture(_MainTex, uv - other)) / 4.;
}
#endif
