// A widget of which nothing shows that is fainter than the cutoff; at 1 it is gone.
#include "lib/Widget.glsl"

uniform float _Cutoff = 0;

#ifndef VERTEX
void main() {
    vec4 painted = texture(_MainTex, uv);
    pixel = painted.a > _Cutoff ? Finish(painted) : vec4(0);
}
#endif
