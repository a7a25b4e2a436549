// Surface.glsl under a name of its own, by which the lamp of Props/JellyPress finds the one material that it lights
#include "Shaders/Surface"
