#include "game/world/devices/elevtorPatch.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "game/core/CustomEvent.h"
#include "game/menus/hud/UseButtonUpdater.h"

COMPONENT(elevtorPatch, .m_Operations = { OPERATION(elevtorPatch, patchFunc), OPERATION(elevtorPatch, CustomEvent) });
COMPONENT(elevtorPatchHoriz, .m_Operations = { OPERATION(elevtorPatchHoriz, patchFunc), OPERATION(elevtorPatchHoriz, CustomEvent) });

static constexpr float cAtMark = 0.01f;										// Metres

void LiftMover::CustomEvent(const ::CustomEvent &inEvent)
{
	if (inEvent.m_Name == "MESSAGE_ONESHOT") patchFunc();
}

void LiftMover::StartMove(float inSeconds)
{
	if (!IsMoving()) m_Move.Start(this, Move(inSeconds));
}

Task LiftMover::Move(float inSeconds)
{
	const bool goesUp = mType == LiftType::UPPER || (mType == LiftType::INSIDE && pos == currPos::DOWN);
	const Vec3 from = target->GetLocalPosition();
	const Vec3 to = (goesUp? up : down)->GetLocalPosition();
	for (double part = 0; part < 1; co_await NextFrame())
	{
		part += Clock::ExactDelta() / inSeconds;
		target->SetLocalPosition(Lerp(from, to, float(part)));
		OnMoving();
	}
	pos = GetDistance(to, up->GetLocalPosition()) <= cAtMark? currPos::UP : currPos::DOWN;
	OnArrived();
}

void elevtorPatch::patchFunc()
{
	Log::Info("Starting patch");
	if (!useBtn || useBtn->getUseState() == UseButtonUpdater::UseButtonState::EnabledGreen) StartMove(m_TravelTime);
}

void elevtorPatchHoriz::patchFunc()
{
	Log::Info("Starting patch");
	StartMove(m_TravelTime);
}

void elevtorPatchHoriz::OnMoving()
{
	insideCol1->SetActive(true);
	insideCol2->SetActive(true);
}

void elevtorPatchHoriz::OnArrived()
{
	insideCol1->SetActive(pos == currPos::UP);
	Downcol->SetActive(pos == currPos::UP);
	insideCol2->SetActive(pos == currPos::DOWN);
	Upcol->SetActive(pos == currPos::DOWN);
}
