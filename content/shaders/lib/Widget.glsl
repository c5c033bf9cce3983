// The vertex stage of every shader for widgets. Its fragment stage ends with "pixel = Finish(...)", which
// tints, fades, greys and clips the colour as the widget and its panels ask.
#pragma Blend Alpha
#pragma Cull Off
#pragma Depth Off
#pragma Queue 3000
#include "lib/Mesh.glsl"

uniform sampler2D _MainTex;
uniform vec4 _MainTexPlace = vec4(1, 1, 0, 0);  // tiling and offset

SHARED vec4 color;  // first, where a renderer without a GPU looks for it when it draws upright quads
SHARED vec2 uv;

#ifdef CLIP
uniform mat4 _WorldToClipRegion;
uniform vec4 _ClipSharpness;
SHARED vec2 inRegion;  // from -1 to 1
#endif
#ifdef MASK
uniform mat4 _WorldToMask;
uniform sampler2D _ClipMask;
SHARED vec2 inMask;
#endif

#ifdef VERTEX
void main() {
    uv = Uv * _MainTexPlace.xy + _MainTexPlace.zw;
    color = Premultiplied(Color);
#ifdef CLIP
    inRegion = (_WorldToClipRegion * vec4(Position, 1)).xy;
#endif
#ifdef MASK
    inMask = (_WorldToMask * vec4(Position, 1)).xy * .5 + .5;
#endif
    gl_Position = ClipPosition();
}
#else
vec4 Finish(vec4 painted) {
#ifdef GREYSCALE
    painted.rgb = vec3(dot(painted.rgb, vec3(.3, .59, .11)));
#endif
#ifdef CLIP
    vec2 inside = clamp((1 - abs(inRegion)) * _ClipSharpness.xy, 0, 1);
    painted *= inside.x * inside.y;
#endif
#ifdef MASK
    painted *= texture(_ClipMask, inMask).a;
#endif
    return painted * color;
}
#endif
