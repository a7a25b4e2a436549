#include "game/script_layer/devices/Lift_Platform_Component.h"

/// A lift's door. It closes whenever the cabin sets off, and opens when the cabin has arrived near it
class Lift_Door_Component final : public FlowGraph
{
public:
	FIELD(Ref<TweenPlayer>, OpenCloseDoor);									///< Has the tweens "OPEN_DOOR" and "CLOSE_DOOR"
	FIELD(Object, LiftObject);												///< The cabin
	FIELD(float, OpenDoorDistanceToLift, 5);
	FIELD(Res<AudioClip>, MoveSound);
	FIELD(std::vector<Ref<Portal>>, Portals);								///< Open unless the door is quite shut
	FIELD(bool, IsDoorOpened, true);										///< Must agree with where the level puts its leaves

private:
	void				Wire() override;
	void				OnCabinEvent(const CustomEvent &inEvent);
	void				Move(std::string_view inTweenID);
	void				UpdatePortals();

	FlowAct_ToggleTween	m_Tween{ *this };
	FlowAct_PlaySoundTimeManaged m_Sound{ *this };
	bool				m_ArePortalsOpen = false;
};
COMPONENT(Lift_Door_Component);

using Cabin = Lift_Platform_Component;

void Lift_Door_Component::Wire()
{
	Require(OpenCloseDoor);
	for (const char *name : { Cabin::cOpenDoor, Cabin::cCloseDoor }) AddCheck([this, name]() { return FlowAct_ToggleTween::FindProblem(OpenCloseDoor, name); });
	On(GraphStart, [this]() { UpdatePortals(); });
	Listen(LiftObject, &Flow_CustomEvents::OnCustomEvent, [this](const CustomEvent &inEvent) { OnCabinEvent(inEvent); });
}

void Lift_Door_Component::OnCabinEvent(const CustomEvent &inEvent)
{
	const bool isCabinNear = GetDistance(LiftObject->GetPosition(), GetObject().GetPosition()) <= OpenDoorDistanceToLift;
	if (inEvent.m_Name == Cabin::cOpenDoor && !IsDoorOpened && isCabinNear) Move(Cabin::cOpenDoor);
	else if (inEvent.m_Name == Cabin::cCloseDoor && IsDoorOpened) Move(Cabin::cCloseDoor);
}

void Lift_Door_Component::Move(std::string_view inTweenID)
{
	IsDoorOpened = inTweenID == Cabin::cOpenDoor;
	if (OpenCloseDoor) OpenCloseDoor->Pause(IsDoorOpened? Cabin::cCloseDoor : Cabin::cOpenDoor);	// A cabin that sets off at once interrupts the opening
	m_Tween.TurnOn({ OpenCloseDoor }, inTweenID, { .m_Reset = true, .m_Finished = [this]() { UpdatePortals(); } });
	if (IsDoorOpened) UpdatePortals();
	m_Sound.Stop();
	m_Sound.Play(MoveSound);
}

void Lift_Door_Component::UpdatePortals()
{
	if (std::exchange(m_ArePortalsOpen, IsDoorOpened) == IsDoorOpened) return;
	if (IsDoorOpened) FlowAct_TogglePortal::Open(Portals, GetObject());
	else FlowAct_TogglePortal::Close(Portals, GetObject());
}
