// A round sprite that adds light and takes some away: lamps' halos, and the shade below figures.
#pragma Blend Alpha
#pragma Cull Off
#pragma Depth Test
#include "lib/Mesh.glsl"

SHARED vec2 uv;
flat SHARED vec4 lightAndShade;

#ifdef VERTEX
void main() {
    uv = Uv, lightAndShade = Extra;
    gl_Position = ClipPosition();
}
#else
void main() {
    float fade = max(1. - length(uv), 0.);
    pixel = lightAndShade * vec4(vec3(fade * fade), smoothstep(0., .6, fade));
}
#endif
