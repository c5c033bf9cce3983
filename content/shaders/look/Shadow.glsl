// A model's depth alone.
#pragma Cull Off
#include "lib/Model.glsl"

#ifdef VERTEX
void main() {
    vec3 world, normal;
    Place(world, normal);
    gl_Position = ToClip * vec4(world, 1);
}
#else
void main() {}
#endif
