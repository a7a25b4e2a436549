// Shows its colours as they are: widgets, lamps, sparks
#define UNLIT
#include "Shaders/Surface"
