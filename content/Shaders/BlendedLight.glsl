// For rooms whose lamps change: blends the material's own light maps, _LightMap0 to _LightMap4, each as strong as its _Weight0 to _Weight4
#define BLENDS_LIGHT_MAPS
#include "Shaders/Surface"
