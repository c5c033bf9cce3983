// A card that burns from right to left, in the bands of a woodcut. Both amounts run from 1 to 0: the charring
// goes ahead, and the burnt edge follows it.
#include "lib/Widget.glsl"

#ifndef VERTEX
uniform float _CharAmount = 1;
uniform float _ClipAmount = 1;

const vec3 Sepia = vec3(.42, .29, .2), Ink = vec3(.13, .09, .1), Ember = vec3(.94, .42, .13), Gleam = vec3(.98, .87, .55);

float Zigzag(float x) { return abs(fract(x) * 2 - 1) - .5; }

// 1 on the side that the fire has reached.
float Beyond(float place, float edge) { return clamp((place - edge) * 250 + .5, 0, 1); }

void main() {
    float ragged = .1 * Zigzag(uv.y * 2.3 + uv.x * 1.7) + .06 * Zigzag(uv.y * 7.1 - uv.x * 3) + .025 * Zigzag(uv.y * 19 + uv.x * 11);
    float place = .25 + .75 * (.12 + .76 * mix(uv.x, 1 - uv.y, .25) + ragged * .8);
    float edge = mix(.3, .95, _ClipAmount) + .15 * pow(_ClipAmount, 16.), scorch = mix(.25, .95, _CharAmount);

    vec4 card = texture(_MainTex, uv);
    vec3 paint = mix(card.rgb, card.rgb * Sepia * 1.4, Beyond(place, min(scorch, edge - .13)));
    paint = mix(paint, Ink * card.a, Beyond(place, edge - .085));
    paint = mix(paint, Ember * card.a, Beyond(place, edge - .04));
    paint = mix(paint, Gleam * card.a, Beyond(place, edge - .016));
    pixel = Finish(vec4(paint, card.a) * (1 - Beyond(place, edge)));
}
#endif
