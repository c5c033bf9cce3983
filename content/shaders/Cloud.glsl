// A heap of round puffs on a flat base, painted in two tones.
#pragma Blend Alpha
#pragma Cull Off
#pragma Depth Test
#pragma Queue 3000
#include "lib/Mesh.glsl"

uniform vec4 _Sunlight = vec4(1);
uniform vec4 _Shape = vec4(0, 0, 0, 1);  // xyz: any numbers, which choose the puffs; w: how far it has formed
uniform float _TimeOfDayBlend;

SHARED vec2 place;  // x from -1 to 1, y from 0 to 1

#ifdef VERTEX
void main() {
    place = vec2(Uv.x * 2. - 1., Uv.y);
    gl_Position = ClipPosition();
}
#else
void main() {
    float full = smoothstep(0., 1., _Shape.w), inside = -1., lit = -1.;
    for (int i = 0; i < 7; ++i) {
        vec3 luck = fract(_Shape.xyz * (7.3 + float(i) * 3.7) + float(i) * .37);
        float x = (float(i) - 3.) * .235 + (luck.x - .5) * .08;
        float radius = mix(.33, .13, abs(x) / .74) * (.72 + .4 * luck.y) * (.6 + .4 * full);
        vec2 off = place - vec2(x, .17 + radius * (.5 + .7 * luck.z));
        inside = max(inside, radius - length(off));
        lit = max(lit, radius * .9 - length(off - vec2(-.2, .42) * radius));
    }
    inside = min(inside, place.y - .15 + .012 * sin(place.x * 9.));

    vec3 light = mix(mix(_Sunlight.rgb, vec3(1), .6), _Sunlight.rgb * .5, _TimeOfDayBlend);
    vec3 shade = light * mix(vec3(.72, .82, .96), vec3(.62, .66, .86), _TimeOfDayBlend);
    vec3 color = mix(shade, light, smoothstep(-.01, .015, lit) * smoothstep(.17, .3, place.y));
    float opacity = mix(.86, .55, _TimeOfDayBlend) * full * smoothstep(0., mix(.12, .016, full), inside);
    pixel = Premultiplied(vec4(color, opacity));
}
#endif
