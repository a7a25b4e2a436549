#include "game/world/devices/Wreckage.h"
#include "engine/core/Clock.h"
#include "engine/core/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/tween/Tween.h"

COMPONENT(Wreckage);

static constexpr float cBrakingDrag = 1.5f, cBrakingAngularDrag = 4;
static constexpr float cRestingSpeed = 0.15f;								// Metres a second
// A piece that is slow for this many seconds has come to rest. At the top of its flight, it is slow for a shorter time
static constexpr float cRestingTime = 0.3f;
static constexpr float cLastScale = 0.01f;

Task Wreckage::SettleAndFade()
{
	co_await Seconds(m_FlightTime);
	co_await Settle();
	co_await Seconds(m_RestTime);
	GetObject().Need<RigidBody>().SetKinematic(true);
	GetObject().Need<Collider>().SetEnabled(false);
	co_await ScaleTo(GetObject(), GetObject().GetLocalScale() * cLastScale, m_FadeTime, { .m_Ease = EEase::InQuad });
	World::Destroy(GetObject());
}

/// Removes pieces that lie still from the simulation, since thin ones would rattle for a long time
Task Wreckage::Settle()
{
	const Ref<RigidBody> body = &GetObject().Need<RigidBody>();
	body->m_Drag = cBrakingDrag;
	body->m_AngularDrag = cBrakingAngularDrag;
	body->Refresh();

	const double end = Clock::Now() + m_BrakingTime;
	for (double lastMoved = Clock::Now(); Clock::Now() < lastMoved + cRestingTime; co_await NextFrame())
	{
		if (Clock::Now() > end) co_return;
		if (body->GetVelocity().GetLength() > cRestingSpeed) lastMoved = Clock::Now();
	}
	body->SetKinematic(true);
	GetObject().Need<Collider>().SetEnabled(false);
}
