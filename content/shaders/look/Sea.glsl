// Painted water: a pale shelf, rings of surf, dabs for waves.
#include "lib/Floor.glsl"

#ifndef VERTEX
uniform vec4 _SeaForward = vec4(0, 0, 1, 0);  // the waves lie across it

vec3 Albedo(vec2 shore, inout float open) {
    vec2 place = vec2(dot(world.xz, vec2(_SeaForward.z, -_SeaForward.x)), dot(world.xz, _SeaForward.xz));
    float land = shore.x * shore.x, swell = 0.;
#ifdef FINE
    place += vec2(.05 * Seconds, .03 * sin(Seconds * .7 + place.x));
    swell = sin(Seconds * 1.1 + (world.x + world.z) * .9) * .045;
#endif
    vec4 brush = texture(Brush, place / vec2(11, 7));
    vec3 albedo = mix(Deep, Shallow, smoothstep(0., .5, shore.y * .55 + (brush.g - .5) * .08 + (brush.r - .5) * .07 - .03));
    albedo *= .94 + .12 * brush.r;
    float surf = land + ((brush.g - .5) * .1 + swell) * shore.x;
    float foam = smoothstep(.32, .35, surf) * .7;
    foam += smoothstep(.025, .012, abs(surf - .14)) * .32 * smoothstep(.15, .4, brush.r);
    foam += smoothstep(.006, .003, abs(surf - .022)) * .2 * smoothstep(.4, .6, brush.g);
    foam += smoothstep(.955, .975, brush.r) * smoothstep(.62, .7, brush.a) * .2;
    float betweenTiles = smoothstep(.7, .9, land);
    return mix(albedo, vec3(.8, .92, .9) * (1. - .5 * Night), min(foam, 1.)) * (1. - betweenTiles);
}
#endif
