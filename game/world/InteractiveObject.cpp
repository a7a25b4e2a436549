// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/world/InteractiveObject.h"
#include "engine/core/World.h"

COMPONENT(InteractiveObject);
COMPONENT(InteractiveUsableObject);

bool InteractiveObject::OnUse() { return { }; }
void InteractiveObject::OnCreated() { }
void InteractiveObject::OnEnabled() { }
void InteractiveObject::OnDisabled() { }
Task InteractiveObject::GetHandlingCourutine() { co_return; }
Task InteractiveObject::UpdateSelfNoActionRequired() { co_return; }
void InteractiveObject::GetDistanceNoY2(const Vec3 &, const Vec3 &, float &, float &) const { }
Wait InteractiveObject::WaitForNextLook(float) { return NextFrame(); }
void InteractiveObject::PlayPickUpSound() const { }

bool InteractiveUsableObject::OnUse() { return { }; }
void InteractiveUsableObject::OnDisabled() { }
Task InteractiveUsableObject::UpdateSelfActionRequired() { co_return; }
bool InteractiveUsableObject::CheckCorrectDirection(const Vec3 &, const SceneObject &) { return { }; }
void InteractiveUsableObject::OnButtonPressed(const ControllerManager::ButtonStateInfo &) { }
void InteractiveUsableObject::RekeaseButton() { }
