#define LAYERS
#define GLEAM
#include "lib/Card.glsl"
