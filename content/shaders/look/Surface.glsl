// Carved and painted wood: every baked model.
#include "lib/Model.glsl"
#include "lib/Shadow.glsl"

uniform vec4 _Color = vec4(1);  // reaches the shader as part of Tint
uniform vec4 Tint, Glow, LampPlace;
uniform vec3 LampColor;
uniform float Lift;

// Lighting the points of a small piece looks the same as lighting its pixels, and costs much less.
#if defined SMALL && !defined FINE && !defined PICTURED
#define LIT_AT_POINTS
SHARED vec4 color;
#else
SHARED vec3 world, normal;
SHARED vec4 paint, material;
SHARED vec2 uv;
#ifndef FINE
#define VEILED_AT_POINTS
SHARED vec3 passing, added;
#endif
#ifdef FINE
SHARED vec3 grain;  // where the point lies in the block of wood
#endif
#ifdef PICTURED
SHARED vec3 onCube;
#endif
#endif

#if defined VERTEX == defined LIT_AT_POINTS
#include "lib/Light.glsl"

#ifdef FINE
// The nearest cut of the knife. xyz: how it tilts the surface, w: its shade of paint.
vec4 Gouge(vec3 p) {
    vec4 cut;
    float nearest = 9.;
    for (int i = 0; i < 8; ++i) {
        vec3 cell = floor(p - .5) + vec3(i & 1, i >> 1 & 1, i >> 2);
        vec3 random = fract(sin(cell * mat3(127.1, 311.7, 74.7, 269.5, 183.3, 246.1, 113.5, 271.9, 124.6)) * 4375.85) - .5;
        vec3 off = cell + .5 + random * .7 - p;
        if (dot(off, off) < nearest) nearest = dot(off, off), cut = vec4(off + random.yzx * .6, random.x);
    }
    return cut * smoothstep(.45, .15, length(fwidth(p)));
}
#endif

#if defined OUTDOORS && !defined PIECE
uniform float _Rot;
uniform float _Snow;

// Snow, the grey of night and the stain of rot. Gives the glow of the rot's veins.
float Weather(inout vec3 albedo, vec3 n, float open, vec4 brush, float lamplight) {
    float dull = step(material.y, 0.), patches = brush.g - .5;
    albedo *= 1. + patches * vec3(.55, .3, .1) * material.w;
    float grey = dot(albedo, vec3(.3, .55, .15));
    float snow = smoothstep(.62, .74, n.y * (.55 + .45 * open) + patches * .4) * (1. - material.x) * (1. - .8 * material.w);
    albedo = mix(albedo, vec3(.74, .8, .88), _Snow * dull * snow);
    albedo = mix(albedo, grey * vec3(.62, 1., 1.25), Night * .45 * dull * max(1. - 4. * lamplight, 0.));
    float away = length((world - vec3(Area.x, 0, Area.y)) * vec3(1, 1.5, .85));
    float blight = smoothstep(0., .5, _Rot * .52 - .6 - away + patches * 1.5 + brush.r * .3) * min(_Rot, 1.);
    albedo = mix(albedo, grey * mix(vec3(.9, 1., .15), vec3(.3, .3, .36), blight * blight), min(blight * 2., .88) * dull);
    return blight * dull * material.w * smoothstep(.022, .006, abs(patches));
}
#endif

#ifdef PICTURED
uniform sampler2D _MainTex, _BumpMap;

// A unit cube under a picture of three by two faces: top, bottom and front above back, left and right.
void Picture(out vec3 albedo, inout vec3 n) {
    vec3 far = abs(onCube), side = sign(onCube), right, up = vec3(0, 1, 0);
    int face;
    if (far.y >= max(far.x, far.z)) face = side.y > 0. ? 0 : 1, right = vec3(-1, 0, 0), up = vec3(0, 0, -side.y);
    else if (far.z >= far.x) face = side.z > 0. ? 2 : 3, right = vec3(-side.z, 0, 0);
    else face = side.x < 0. ? 4 : 5, right = vec3(0, 0, side.x);
    vec2 at = (vec2(dot(onCube, right), dot(onCube, up)) + .5 + vec2(face % 3, 1 - face / 3)) / vec2(3, 2);
    albedo = textureLod(_MainTex, at, 0.).rgb * Tint.rgb;
    albedo *= albedo;
#ifdef BUMPED
    vec2 tilt = textureLod(_BumpMap, at, 0.).xy * 2. - 1.;
    n = normalize(n + mat3(ToWorld) * (right * tilt.x + up * tilt.y) / length(ToWorld[1].xyz));
#endif
}
#endif

vec4 Shade(vec3 albedo, vec3 world, vec3 n, vec4 paint, vec4 material, vec4 brush) {
    vec3 toEye = normalize(Eye - world), lamps = vec3(0);
    float open = paint.a, veins = 0.;
#ifdef OUTDOORS
    vec4 ground = texture(GroundMap, OnMap(world));
    lamps = ground.rgb * smoothstep(1.1, -.2, world.y) * (1. - .6 * StandsOut);
#ifndef PIECE
    open *= mix(ground.a, 1., smoothstep(0., .09, world.y));
    veins = Weather(albedo, n, open, brush, ground.r);
#endif
#endif
    vec3 c = Light(albedo, n, toEye, open, material.x, lamps) + veins * vec3(.36, .62, .03);
#ifdef PIECE
    vec3 toLamp = (LampPlace.xyz - world) * LampPlace.w;
    float far = length(toLamp) + .001;
    c += albedo * LampColor * max(1. - far, 0.) * (.55 + .45 * dot(n, toLamp) / far);
#endif
    float core = max(dot(n, toEye), 0.);
    vec3 glow = paint.rgb * (.8 + 1.2 * core * core) * (1. + .8 * Night);
    c = mix(c, glow, min(material.y * (1. + 2. * Night), 1.)) + Glow.rgb * Glow.rgb * Glow.a * (1.2 - .7 * core);
#ifdef VEILED_AT_POINTS
    return vec4(Develop(c, Veil(passing, added)), 1) * Tint.a;
#else
    return vec4(Develop(c, world), 1) * Tint.a;
#endif
}
#endif

#ifdef VERTEX
#ifdef VEILED_AT_POINTS
#include "lib/Develop.glsl"
#endif

uniform float Seconds;
uniform float _WaveAmount = 0.;  // how much what stands tall sways

void main() {
#ifdef LIT_AT_POINTS
    vec3 world, normal;
    vec4 paint, material;
#endif
    Place(world, normal);
    if (_WaveAmount > 0.) world.xz += sin(Seconds * vec2(2.6, 2.1) + world.zx * 2.) * max(world.y - .1, 0.) * .09 * _WaveAmount;
    gl_Position = ToClip * vec4(world + normalize(Eye - world) * Lift, 1);
    FindShadow(world, normal);
    vec3 tinted = Paint.rgb * Tint.rgb;
    paint = vec4(tinted * tinted, Paint.a), material = Material;
#ifdef LIT_AT_POINTS
    color = Shade(paint.rgb, world, normalize(normal), paint, material, vec4(.5));
#else
#ifdef VEILED_AT_POINTS
    Veil veil = VeilBefore(world);
    passing = veil.Passing, added = veil.Added;
#endif
#ifdef PIECE
    uv = (Position.yx + Position.z * vec2(.3, .7)) / 1.9;
#else
    uv = (world.xz + world.y * vec2(.4, .9)) / 4.2;
#endif
#ifdef FINE
    grain = Position;
#endif
#ifdef PICTURED
    onCube = Position;
#endif
#endif
}

#elif defined LIT_AT_POINTS
void main() { pixel = color; }

#else
void main() {
    vec4 brush = texture(Brush, uv);
    vec3 facet = normalize(cross(dFdy(world), dFdx(world))), n = normalize(mix(normalize(normal), facet, material.z));
    vec3 albedo = paint.rgb * (.94 + .12 * brush.r);
#ifdef PICTURED
    Picture(albedo, n);
#endif
#ifdef FINE
    vec4 cut = Gouge(grain / mix(vec3(.036, .065, .036), vec3(.15, .09, .09), material.w)) * max(step(.01, material.z), material.w);
    n = normalize(n + mat3(ToWorld) * cut.xyz / length(ToWorld[1].xyz) * mix(.15, .09, material.w) * (1. - .6 * material.x));
    albedo *= 1. + cut.w * .09;
#endif
    pixel = Shade(albedo, world, n, paint, material, brush);
}
#endif
