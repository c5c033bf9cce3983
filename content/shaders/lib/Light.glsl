// The light of the look, for either stage. It follows lib/Shadow.glsl. Colours are linear until they are developed.
#include "lib/Develop.glsl"

uniform vec3 ToSun, Sun, Sky, Bounce, Rim;
uniform float Night, Occlusion;
uniform sampler2D Brush;

#ifdef PIECE
const float StandsOut = 1.;
#else
const float StandsOut = 0.;
#endif

#ifdef OUTDOORS
uniform sampler2DShadow ShadowMap;
uniform sampler2D GroundMap;  // lamplight, and how open the ground lies
uniform float ShadowSpread;

vec2 OnMap(vec3 world) { return (world.xz - Area.xy) * Area.z + .5; }

float Sunlit() {
    vec3 p = vec3(inShadowMap.xy, min(inShadowMap.z, .999));
#ifdef FINE
    float sum = 0.;
    for (int i = 0; i < 12; ++i) {
        vec2 spiral = vec2(cos(i * 2.4), sin(i * 2.4)) * sqrt((i + .5) / 12.);
        sum += texture(ShadowMap, p + vec3(spiral * ShadowSpread, -.0005));
    }
    return sum / 12.;
#else
    return texture(ShadowMap, p);
#endif
}
#else
float Sunlit() { return 1.; }
#endif

vec3 Light(vec3 albedo, vec3 n, vec3 toEye, float open, float gloss, vec3 lamps) {
    open *= 1. - Occlusion * (1. - open);
    float facing = dot(n, ToSun), sunlit = Sunlit(), edge = 1. - max(dot(n, toEye), 0.);
    vec3 crevice = mix(albedo * .75, vec3(1), open);  // dark corners gain colour instead of turning grey
    vec3 light = Sun * smoothstep(-.15, .85, facing) * sunlit * (.45 + .55 * open);
    light += mix(Bounce, Sky, n.y * .5 + .5) * crevice * (.3 + .7 * open);
    light += lamps / (1. + lamps) * (.15 + 4. * Night) * open;
    light += StandsOut * vec3(1, .86, .7) * (.22 + .56 * Night) * (1. - edge) * open;
    vec3 c = albedo * light;
#if defined FINE || defined PIECE
    float shine = max(dot(n, normalize(ToSun + toEye)), 0.);
    shine *= shine, shine *= shine, shine *= shine;
    c += Sun * sunlit * open * (shine * .025 + gloss * shine * shine * shine * shine * (.15 + albedo));
#ifndef FLOOR
    c *= 1. + gloss * (smoothstep(-.1, .25, reflect(-toEye, n).y) - .6) * .7;
    c += Rim * (albedo + .2) * edge * edge * edge * open * (.35 + StandsOut) * smoothstep(.7, -.3, facing);
#endif
#endif
    return c;
}
