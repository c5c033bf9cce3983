// What every shader for a baked model gets.
uniform mat4 ToClip, ToWorld;
uniform vec4 Viewport;  // its corner in pixels, and one over its size
uniform vec3 Eye;

#ifdef VERTEX
layout(location = 0) in vec3 PositionInSteps;
layout(location = 1) in vec3 NormalInSteps;
layout(location = 2) in vec4 Paint;     // the last is how open to the sky the point lies
layout(location = 3) in vec4 Material;  // gloss, glow, facet, ground
layout(location = 4) in vec3 Skin;      // two bones, and the weight of the second

#define Position (PositionInSteps / 4096.)
#define Normal (NormalInSteps / 127.)

#ifdef POSED
uniform mat4 Bones[40];
#endif

void Place(out vec3 world, out vec3 normal) {
    vec4 p = vec4(Position, 1), n = vec4(Normal, 0);
#ifdef POSED
    mat4 bone = Bones[int(Skin.x)] * (1. - Skin.z / 255.) + Bones[int(Skin.y)] * (Skin.z / 255.);
    p = bone * p, n = bone * n;
#endif
    world = (ToWorld * p).xyz, normal = (ToWorld * n).xyz;
}
#else
out vec4 pixel;
#endif
