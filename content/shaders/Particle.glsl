// The pictures of a particle system, which are clipped like widgets while it lies below a panel.
#include "lib/Widget.glsl"

#ifndef VERTEX
uniform vec4 _Color = vec4(1);
uniform vec4 _ClipRange = vec4(0);  // the middle and the extents of what is shown, on a screen from -1 to 1
uniform vec4 _ClipArgs = vec4(1000, 1000, 0, 1);  // the sharpness of its edges

void main() {
    pixel = Finish(texture(_MainTex, uv) * Premultiplied(_Color));
#ifdef SCREEN_CLIP
    vec2 place = (gl_FragCoord.xy - Viewport.xy) * Viewport.zw * 2 - 1;
    vec2 shown = clamp((1 - abs(place - _ClipRange.xy) / _ClipRange.zw) * _ClipArgs.xy, 0, 1);
    pixel *= shown.x * shown.y;
#endif
}
#endif
