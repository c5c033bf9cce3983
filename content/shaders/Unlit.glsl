// A texture times the colours of material and vertices, laid over what is there.
#pragma Blend Alpha
#pragma Cull Off
#pragma Depth Test
#pragma Queue 3000
#include "lib/Mesh.glsl"

uniform sampler2D _MainTex;
uniform vec4 _MainTexPlace = vec4(1, 1, 0, 0);  // tiling and offset
uniform vec4 _Color = vec4(1);

SHARED vec4 color;  // first, where a renderer without a GPU looks for it when it draws upright quads
SHARED vec2 uv;

#ifdef VERTEX
void main() {
    uv = Uv * _MainTexPlace.xy + _MainTexPlace.zw;
    color = Premultiplied(Color * _Color);
    gl_Position = ClipPosition();
}
#else
void main() { pixel = texture(_MainTex, uv) * color; }
#endif
