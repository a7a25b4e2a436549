// A whole picture as it is, or with its pixels blended where it is larger than before
#include "Shaders/Whole"
#ifdef PIXEL
void main() { shown = vec4(texture(_Pixels, uv).rgb, 1.0); }
#endif
