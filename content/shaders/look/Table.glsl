// Planks.
#include "lib/Floor.glsl"

#ifndef VERTEX
vec3 Albedo(vec2 shore, inout float open) {
    float plank = floor(world.z / 1.5), across = fract(world.z / 1.5);
    vec4 brush = texture(Brush, vec2(world.x / 42. + plank * .37, world.z / 2.6));
    open = 1. - .9 * shore.x * shore.x;
    return mix(Deep, Shallow, brush.g * .55 + brush.r * .45) * (.5 + .5 * smoothstep(0., .02, min(across, 1. - across)));
}
#endif
