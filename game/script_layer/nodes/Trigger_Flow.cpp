#include "engine/physics/PhysicsWorld.h"
#include "game/core/CustomEvent.h"
#include "game/core/Physics.h"

/// A zone that sends "MESSAGE_TRIGGER_ENTER" to one object. After m_TriggerCount messages it switches its object off
class Trigger_Flow final : public Component
{
public:
	FIELD(Ref<SceneObject>, m_TargetFlow);
	FIELD(LayerSet, m_LayerMask, Physics::LayerMask::Player);
	FIELD(int32_t, m_TriggerCount, 1);

private:
	void				OnEnabled() override								{ SwitchCollider(); }
	void				OnDisabled() override								{ SwitchCollider(); }
	void				OnEntered(const Contact &inContact) override;
	void				SwitchCollider();
};
COMPONENT(Trigger_Flow);

void Trigger_Flow::SwitchCollider()
{
	if (Collider *const collider = GetObject().Get<Collider>()) collider->SetEnabled(IsLive());
}

void Trigger_Flow::OnEntered(const Contact &inContact)
{
	if (!m_TargetFlow || !IsEnabled() || !Physics::IsOn(m_LayerMask, inContact.GetOther())) return;
	FlowAct_SendBehaviorEventToTarget::SendMessage(EMessage::MESSAGE_TRIGGER_ENTER, { m_TargetFlow }, GetObject(), EReach::Object);
	if (--m_TriggerCount <= 0) GetObject().SetActive(false);
}
