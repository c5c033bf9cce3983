// What every shader for a Mesh gets. SHARED is "out" in the vertex stage and "in" in the other.
uniform mat4 ToClip, ToWorld;
uniform vec4 Viewport;  // its corner in pixels, and one over its size
uniform vec3 Eye;
uniform float Seconds;  // of the game's clock

#ifdef VERTEX
layout(location = 0) in vec3 Position;
layout(location = 1) in vec2 Uv;
layout(location = 2) in vec4 Color;
layout(location = 3) in vec3 Normal;
layout(location = 4) in vec4 Tangent;
layout(location = 5) in vec4 Extra;

vec4 ClipPosition() { return ToClip * (ToWorld * vec4(Position, 1)); }
#else
out vec4 pixel;
#endif

vec4 Premultiplied(vec4 color) { return vec4(color.rgb * color.a, color.a); }
