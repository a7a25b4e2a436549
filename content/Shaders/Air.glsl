// Smoke, steam, dust: each piece brings the light of its place along
#define UNLIT
#define HOLDS_LIGHT
#include "Shaders/Surface"
