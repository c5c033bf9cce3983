// How linear light becomes a colour of the picture, for either stage.
uniform vec3 Haze;
uniform vec4 HazePlane;
uniform float HazeDepth, Vignette;

#ifdef GLOBALFOG
uniform float _StartDistance;
uniform float _GlobalDensity;
uniform vec2 _Y;  // the height above which it thins, and how fast
uniform vec4 _FogColor;
#endif

#ifdef VERTEX
#define PIXEL (Viewport.xy + (gl_Position.xy / gl_Position.w * .5 + .5) / Viewport.zw)
#else
#define PIXEL gl_FragCoord.xy
#endif

// Tone curve, haze, fog and vignette: here, and not in passes of their own. A point's light is multiplied by what
// passes the veil before it, and the veil adds its own.
struct Veil { vec3 Passing, Added; };

Veil VeilBefore(vec3 world) {
    Veil veil = Veil(vec3(1), vec3(0));
#if defined GLOBALFOG && !defined CLEAR
    float fog = max(distance(world, Eye) - _StartDistance, 0.) * _GlobalDensity * exp(min(_Y.x - world.y, 0.) * _Y.y);
    float clear = exp(-fog);
    veil = Veil(vec3(clear), _FogColor.rgb * _FogColor.rgb * (1. - clear));
#endif
#ifdef OUTDOORS
    vec2 off = (PIXEL - Viewport.xy) * Viewport.zw - .5;
    float corner = dot(off, off) * Vignette, haze = smoothstep(.03, HazeDepth, dot(HazePlane, vec4(world, 1)));
    vec3 dimmed = 1. - corner * vec3(1.05, 1., .8);
    veil.Added = mix(veil.Added, Haze * (1.7 / (1. + corner * (2.5 + 9. * corner))), haze) * dimmed;
    veil.Passing *= (1. - haze) * dimmed;
#endif
    return veil;
}

vec3 Develop(vec3 c, Veil veil) {
    c = c * inversesqrt(1. + c * c * .62) * veil.Passing + veil.Added;
    float dither = fract(dot(PIXEL, vec2(.7549, .5698))) / 255.;
    return sqrt(max(c, 0.)) + dither;
}

vec3 Develop(vec3 c, vec3 world) { return Develop(c, VeilBefore(world)); }
