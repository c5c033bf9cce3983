// A picture that was kept, with its depth.
#include "lib/Filter.glsl"
#pragma Depth Write

uniform sampler2D _Depth;

#ifndef VERTEX
void main() {
    ivec2 at = ivec2(gl_FragCoord.xy);
    pixel = texelFetch(_MainTex, at, 0);
    gl_FragDepth = texelFetch(_Depth, at, 0).r;
}
#endif
