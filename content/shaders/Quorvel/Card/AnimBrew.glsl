#define BREW
#include "lib/Card.glsl"
