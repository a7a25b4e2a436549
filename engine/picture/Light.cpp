#include "engine/picture/Light.h"

COMPONENT(Light);

static std::vector<Light *> sLights;
const std::vector<Light *> &Light::GetAll() { return sLights; }

void Light::OnEnabled() { sLights.push_back(this); }
void Light::OnDisabled() { std::erase(sLights, this); }
