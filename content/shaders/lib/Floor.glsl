// A plane to the horizon. Who includes it defines Albedo.
#pragma Cull Off
#define FLOOR
#include "lib/Mesh.glsl"
#include "lib/Shadow.glsl"

SHARED vec3 world;

#ifdef VERTEX
void main() {
    world = (ToWorld * vec4(Position, 1)).xyz;
    FindShadow(world, vec3(0, 1, 0));
    gl_Position = ToClip * vec4(world, 1);
}
#else
#include "lib/Light.glsl"

uniform sampler2D ShoreMap;  // the roots of the land, blurred a little and a lot
uniform vec3 Deep, Shallow;

vec3 Albedo(vec2 shore, inout float open);

void main() {
    vec4 ground = texture(GroundMap, OnMap(world));
    vec3 albedo = Albedo(texture(ShoreMap, OnMap(world)).rg, ground.a);
    vec3 c = Light(albedo, vec3(0, 1, 0), normalize(Eye - world), ground.a, 0., ground.rgb * .6);
    pixel = vec4(Develop(c + albedo * Sky * .2, world), 1);
}
#endif
