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

// Tone curve, haze, fog and vignette: here, and not in passes of their own.
vec3 Develop(vec3 c, vec3 world) {
    c = c * inversesqrt(1. + c * c * .62);
#ifdef GLOBALFOG
    float fog = max(distance(world, Eye) - _StartDistance, 0.) * _GlobalDensity * exp(min(_Y.x - world.y, 0.) * _Y.y);
    c = mix(_FogColor.rgb * _FogColor.rgb, c, exp(-fog));
#endif
#ifdef OUTDOORS
    vec2 off = (PIXEL - Viewport.xy) * Viewport.zw - .5;
    float corner = dot(off, off) * Vignette;
    c = mix(c, Haze * (1.7 / (1. + corner * (2.5 + 9. * corner))), smoothstep(.03, HazeDepth, dot(HazePlane, vec4(world, 1))));
    c *= 1. - corner * vec3(1.05, 1., .8);
#endif
    float dither = fract(dot(PIXEL, vec2(.7549, .5698))) / 255.;
    return sqrt(max(c, 0.)) + dither;
}
