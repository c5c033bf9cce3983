#include "lib/Card.glsl"
