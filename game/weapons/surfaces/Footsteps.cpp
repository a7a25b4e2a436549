#include "game/weapons/surfaces/Footsteps.h"
#include "engine/picture/Room.h"

COMPONENT(Footsteps);

const Footsteps::Clips &Footsteps::GetAt(const Vec3 &inPlace, const Clips &inElsewhere)
{
	const Room *const room = Room::At(inPlace);
	const Footsteps *const steps = room != nullptr? room->GetObject().Get<Footsteps>() : nullptr;
	return steps != nullptr? steps->m_Clips : inElsewhere;
}
