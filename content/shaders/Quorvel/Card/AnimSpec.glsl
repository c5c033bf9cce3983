#define GLEAM
#include "lib/Card.glsl"
