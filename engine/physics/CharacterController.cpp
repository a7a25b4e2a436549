#include "engine/physics/CharacterController.h"
#include "engine/core/Life.h"
#include "engine/physics/Mover.h"

COMPONENT(CharacterController, .m_Priority = -1000);

static std::vector<CharacterController *> sAll;

CharacterController::CharacterController() = default;
CharacterController::~CharacterController() = default;

void CharacterController::OnCreated()
{
	m_Mover = std::make_unique<Mover>(*this, Solver::Get());
	sAll.push_back(this);
	Collider::OnCreated();
}

void CharacterController::OnDestroyed()
{
	std::erase(sAll, this);
	Collider::OnDestroyed();
}

int CharacterController::Move(const Vec3 &inBy)
{
	return IsLive() && std::isfinite(inBy.x + inBy.y + inBy.z)? TellTouches(m_Mover->Move(ToBullet(inBy))) : Touched_Nothing;
}
int CharacterController::GroundMove(const Vec3 &inVelocity)
{
	return IsLive() && std::isfinite(inVelocity.x + inVelocity.z)? TellTouches(m_Mover->GroundMove(ToBullet(inVelocity))) : Touched_Nothing;
}
void CharacterController::Ride() { if (IsLive()) m_Mover->Ride(); }
float CharacterController::GetFittingHeight() const { return m_Mover->GetFittingHeight(); }
Vec3 CharacterController::GetVelocity() const { return IsLive()? FromBullet(m_Mover->GetVelocity()) : Vec3(); }

int CharacterController::TellTouches(int inTouched)
{
	std::vector<ControllerTouch> touches;
	touches.swap(m_Mover->m_Touches);										// The list is taken out first, since a listener may move the character again
	const std::vector<Component *> &components = GetObject().GetComponents();
	for (const ControllerTouch &touch : touches)
		for (size_t i = 0, num = components.size(); i < num; ++i)
			if (Component *const c = components[i]; c->GetClass().Has(EStep::ControllerTouched) && GetObject().IsActive() && Life::HearsContacts(*c))
				Life::Guard(c, "controller's touch", [&]() { c->OnControllerTouched(touch); });
	touches.swap(m_Mover->m_Touches);										// Gives the list back, so that its memory is used again
	return inTouched;
}

/// Moves each character along with the collider on which it stands. A character that has moved in this frame was carried before its move
void CharacterController::CarryAll() { for (CharacterController *character : sAll) character->Ride(); }
static const bool sIsAdded = AddFacility(EMoment::Carry, &CharacterController::CarryAll);
