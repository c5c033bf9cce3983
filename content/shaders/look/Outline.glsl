// The back of a figure that has been blown up a little.
#pragma Cull Front
#include "lib/Model.glsl"

uniform vec4 Tint, Aura;
uniform float Outline, Lift;

SHARED vec3 color;

#ifdef VERTEX
void main() {
    vec3 world, normal;
    Place(world, normal);
    vec3 dark = sqrt(Paint.rgb * Paint.rgb * .07 + vec3(.01, .005, .01));
    color = mix(dark, Aura.rgb, Aura.a);
    // Pushed away, it leaves out the lines within the figure; an aura leaves out all of them.
    world += normalize(normal) * Outline + normalize(world - Eye) * (Outline * (2.5 + Aura.a * 10.) - Lift);
    gl_Position = ToClip * vec4(world, 1);
}
#else
// An aura still shows a figure that has faded to a shade.
void main() { pixel = vec4(color, 1) * min(Tint.a * (1. + 1.5 * Aura.a), 1.); }
#endif
