// Where a point lies in the sun's shadow map. The vertex stage finds it out with FindShadow.
uniform mat4 ToShadow;
uniform vec4 Area;  // of the maps: its centre, one over its width, and its reach

SHARED vec3 inShadowMap;

#ifdef VERTEX
void FindShadow(vec3 world, vec3 normal) { inShadowMap = (ToShadow * vec4(world + normal * (Area.w * .0022), 1)).xyz; }
#endif
