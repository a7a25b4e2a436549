// Shows colours as they are, without light on them: for beams, flashes and sparks
#define UNLIT
#include "Shaders/Surface"
