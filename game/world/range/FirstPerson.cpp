#include "game/world/range/FirstPerson.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/input/Input.h"
#include "engine/physics/CharacterController.h"

COMPONENT(FirstPerson);

static const Input::Axis cSideways("Horizontal"), cForwards("Vertical"), cStickRight("JA1+"), cStickUp("JA2-"), cTurn("LookHorizontal"), cNod("LookVertical");
static const Input::Key cFreeMouse("Escape");

void FirstPerson::OnFirstRun() { Input::LockCursor(true); }
void FirstPerson::OnDisabled() { Input::LockCursor(false); }				// Menus need it

void FirstPerson::OnFrame()
{
	if (Input::IsPressed(cFreeMouse)) Input::LockCursor(!Input::IsCursorLocked());
	Look();
	Walk();
}

void FirstPerson::Look()
{
	const float pitch = m_Head->GetLocalEuler().x - Input::Get(cNod), yaw = GetObject().GetLocalEuler().y + Input::Get(cTurn);
	m_Head->SetLocalEuler({ std::clamp(pitch, -m_HighestLook, m_HighestLook), 0, 0 });
	GetObject().SetLocalEuler({ 0, yaw, 0 });
}

void FirstPerson::Walk()
{
	CharacterController &body = GetObject().Need<CharacterController>();
	const Vec3 push{ Input::Get(cSideways) + Input::Get(cStickRight), 0, Input::Get(cForwards) + Input::Get(cStickUp) };
	body.GroundMove(GetObject().GetRotation() * push.GetClamped(1) * m_Speed);
	if (body.IsGrounded()) SoundSteps(body.GetVelocity().GetLength() * Clock::Delta());
}

void FirstPerson::SoundSteps(float inWay)
{
	m_WayToStep -= inWay;
	if (m_WayToStep > 0) return;
	m_WayToStep += m_StepLength;
	if (!m_StepSounds.empty()) m_Feet->PlayOnce(Random::Pick(m_StepSounds));
}
