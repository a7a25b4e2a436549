// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/player/BulletTime.h"
#include "engine/core/World.h"

COMPONENT(BulletTimeProfile);
COMPONENT(BulletTime);

Task BulletTimeProfile::TransitTo() { co_return; }
Task BulletTimeProfile::TransitBack() { co_return; }

bool BulletTime::IsEnabled() { return { }; }
void BulletTime::SetIsEnabled(bool) { }
TimedObject BulletTime::AvailableIn() { return TimedObjectPlayer(); }
float BulletTime::GetStartDuration() { return { }; }
bool BulletTime::IsRunning() { return { }; }
void BulletTime::ForceStart(float, float, float) { }
void BulletTime::ForceStop() { }
void BulletTime::OnEnabled() { }
void BulletTime::OnFirstRun() { }
void BulletTime::OnDisabled() { }
void BulletTime::OnButton(const ControllerManager::ButtonStateInfo &) { }
Task BulletTime::Run(float, float, float, float, float) { co_return; }
