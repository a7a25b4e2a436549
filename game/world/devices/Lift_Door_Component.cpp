#include "game/world/devices/Lift_Platform_Component.h"

/// A lift's door. It closes whenever the cabin leaves, and opens when the cabin has arrived near it
class Lift_Door_Component final : public FlowGraph
{
public:
	FIELD(Ref<TweenPlayer>, OpenCloseDoor);									///< Has the tweens "OPEN_DOOR" and "CLOSE_DOOR"
	FIELD(Object, LiftObject);												///< The cabin
	FIELD(float, OpenDoorDistanceToLift, 5);
	FIELD(Res<AudioClip>, MoveSound);
	FIELD(std::vector<Ref<Portal>>, Portals);								///< Open unless the door is completely closed
	FIELD(bool, IsDoorOpened, true);										///< Must agree with the position of the door's leaves in the level

private:
	void				Wire() override;
	void				OnCabinEvent(const CustomEvent &inEvent);
	void				Move();
	void				OnMoved(bool inHasOpened);

	FlowAct_ToggleTween	m_Tween{ *this };
	FlowAct_PlaySoundTimeManaged m_Sound{ *this };
	bool				m_IsMoving = false;
};
COMPONENT(Lift_Door_Component);

using Cabin = Lift_Platform_Component;

void Lift_Door_Component::Wire()
{
	Require(OpenCloseDoor);
	for (const char *name : { Cabin::cOpenDoor, Cabin::cCloseDoor }) AddCheck([this, name]() { return FlowAct_ToggleTween::FindProblem(OpenCloseDoor, name); });
	On(GraphStart, [this]() { if (IsDoorOpened) FlowAct_TogglePortal::Open(Portals, GetObject()); });
	Listen(LiftObject, &Flow_CustomEvents::OnCustomEvent, [this](const CustomEvent &inEvent) { OnCabinEvent(inEvent); });
}

void Lift_Door_Component::OnCabinEvent(const CustomEvent &inEvent)
{
	const bool isCabinNear = GetDistance(LiftObject->GetPosition(), GetObject().GetPosition()) <= OpenDoorDistanceToLift;
	const bool wasOpened = IsDoorOpened;
	if (inEvent.m_Name == Cabin::cOpenDoor && isCabinNear) IsDoorOpened = true;
	if (inEvent.m_Name == Cabin::cCloseDoor) IsDoorOpened = false;
	if (IsDoorOpened != wasOpened && !m_IsMoving) Move();
}

void Lift_Door_Component::Move()
{
	m_IsMoving = true;
	const bool opens = IsDoorOpened;
	if (opens) FlowAct_TogglePortal::Open(Portals, GetObject());
	auto playSound = [this]() { m_Sound.Play(MoveSound); };
	m_Tween.PlayTogether(OpenCloseDoor, opens? Cabin::cOpenDoor : Cabin::cCloseDoor, playSound, [this, opens]() { OnMoved(opens); });
}

/// Called when a tween of the door has ended. The cabin may have left while the door still opened: then the door closes only now,
/// since two tweens at once would both move the leaves
void Lift_Door_Component::OnMoved(bool inHasOpened)
{
	m_IsMoving = false;
	if (!inHasOpened) FlowAct_TogglePortal::Close(Portals, GetObject());
	if (IsDoorOpened != inHasOpened) Move();
}
