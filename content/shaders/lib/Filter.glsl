// A pass over a whole picture.
#pragma Cull Off
#pragma Depth Off
#include "lib/Mesh.glsl"

uniform sampler2D _MainTex;

SHARED vec2 uv;

#ifdef VERTEX
void main() {
    uv = Uv;
    gl_Position = ClipPosition();
}
#endif
