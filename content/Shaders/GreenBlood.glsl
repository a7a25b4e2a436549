// Replaces Surface.glsl in bloody materials when the player wants no red blood
#define GREEN_BLOOD
#include "Shaders/Surface"
