// Copies a whole picture. If the copy is larger than the picture, neighbouring pixels are blended
#include "Shaders/Whole"
#ifdef PIXEL
void main() { shown = vec4(texture(_Pixels, uv).rgb, 1.0); }
#endif
