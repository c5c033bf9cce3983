// The light of the look, for the fragment stage. Colours are linear until they are developed.
uniform vec3 ToSun, Sun, Sky, Bounce, Rim, Haze;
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
uniform mat4 ToShadow;
uniform vec4 Area;  // of the maps: its centre, one over its width, and its reach
uniform vec4 HazePlane;
uniform float ShadowSpread, HazeDepth, Vignette;

vec2 OnMap(vec3 world) { return (world.xz - Area.xy) * Area.z + .5; }

float Sunlit(vec3 world, vec3 n) {
    vec3 p = (ToShadow * vec4(world + n * (Area.w * .0022), 1)).xyz;
    p.z = min(p.z, .999);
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
float Sunlit(vec3 world, vec3 n) { return 1.; }
#endif

#ifdef GLOBALFOG
uniform float _StartDistance;
uniform float _GlobalDensity;
uniform vec2 _Y;  // the height above which it thins, and how fast
uniform vec4 _FogColor;
#endif

// Tone curve, haze, fog and vignette: here, and not in passes of their own.
vec3 Develop(vec3 c, vec3 world) {
    c = c * inversesqrt(1. + c * c * .62);
#ifdef GLOBALFOG
    float fog = max(distance(world, Eye) - _StartDistance, 0.) * _GlobalDensity * exp(min(_Y.x - world.y, 0.) * _Y.y);
    c = mix(_FogColor.rgb * _FogColor.rgb, c, exp(-fog));
#endif
#ifdef OUTDOORS
    vec2 off = (gl_FragCoord.xy - Viewport.xy) * Viewport.zw - .5;
    float corner = dot(off, off) * Vignette;
    c = mix(c, Haze * (1.7 / (1. + corner * (2.5 + 9. * corner))), smoothstep(.03, HazeDepth, dot(HazePlane, vec4(world, 1))));
    c *= 1. - corner * vec3(1.05, 1., .8);
#endif
    float dither = fract(dot(gl_FragCoord.xy, vec2(.7549, .5698))) / 255.;
    return sqrt(max(c, 0.)) + dither;
}

vec3 Light(vec3 albedo, vec3 world, vec3 n, vec3 toEye, float open, float gloss, vec3 lamps) {
    open *= 1. - Occlusion * (1. - open);
    float facing = dot(n, ToSun), sunlit = Sunlit(world, n), edge = 1. - max(dot(n, toEye), 0.);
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
