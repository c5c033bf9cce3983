// The landscape from above. r: something stands on the ground, g: there is land.
#pragma Cull Off
#include "lib/Model.glsl"

uniform float FloorHeight;

SHARED float height;

#ifdef VERTEX
void main() {
    vec3 world, normal;
    Place(world, normal);
    height = world.y;
    gl_Position = ToClip * vec4(world, 1);
}
#else
void main() { pixel = vec4(smoothstep(.02, .16, height), step(FloorHeight - .1, height), 0, 1); }
#endif
