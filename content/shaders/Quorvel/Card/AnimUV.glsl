#define LAYERS
#include "lib/Card.glsl"
