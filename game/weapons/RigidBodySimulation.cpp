// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/weapons/RigidBodySimulation.h"
#include "engine/core/World.h"

COMPONENT(RigidBodySimulation);

void RigidBodySimulation::OnCreated() { }
void RigidBodySimulation::OnEnabled() { }
Task RigidBodySimulation::Fall() { co_return; }
