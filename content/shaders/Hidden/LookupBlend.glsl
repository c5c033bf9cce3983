// Two lookup textures as one.
#include "lib/Filter.glsl"

uniform sampler2D _Chromatica_LookupTexFrom;
uniform sampler2D _Chromatica_LookupTexTo;
uniform float _Chromatica_BlendAmount;

#ifndef VERTEX
void main() { pixel = mix(texture(_Chromatica_LookupTexFrom, uv), texture(_Chromatica_LookupTexTo, uv), _Chromatica_BlendAmount); }
#endif
