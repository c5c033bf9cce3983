// The usual look of sprites and texts.
#include "lib/Widget.glsl"

#ifndef VERTEX
void main() { pixel = Finish(texture(_MainTex, uv)); }
#endif
