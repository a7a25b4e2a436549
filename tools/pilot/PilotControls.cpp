#include "tools/pilot/PilotControls.h"
#include "engine/input/Input.h"
#include "game/player/rig/fp_FPSController.h"
#include "game/player/rig/fp_FPSPlayer.h"

static constexpr const char *cKeyNames[] =
	{ "W", "S", "A", "D", "Fire", "Reload", "SwitchWeapon", "SpecialAbility", "Explosion", "Panic", "Use", "Interaction", "C" };
static_assert(std::size(cKeyNames) == size_t(PilotControls::EKey::Count));

static constexpr float cDegreesPerPixel = 0.1f;
static constexpr double cTapTime = 0.06;

static Vec2 GetAngles(const Vec3 &inWay) { return { ToDegrees(std::atan2(inWay.x, inWay.z)), ToDegrees(std::atan2(inWay.y, std::hypot(inWay.x, inWay.z))) }; }

float PilotControls::LookAt(const Vec3 &inPoint)
{
	const Vec2 turn = GetAngles(inPoint - Senses::GetEyes()) - GetAngles(Senses::GetGaze());
	m_Turn = { SignedAngle(turn.x), turn.y };
	return m_Turn.GetLength();
}

void PilotControls::Move(const Vec3 &inDirection)
{
	static constexpr float cHalfSector = 0.383f;							// The sine of 22.5 degrees
	const Vec3 way = Senses::Flatten(inDirection).GetNormalized(), ahead = Senses::Flatten(Senses::GetGaze()).GetNormalized();
	const float forward = way.Dot(ahead), right = way.Dot(cUp.Cross(ahead));
	if (std::abs(forward) > cHalfSector) Hold(forward > 0? EKey::Forward : EKey::Back);
	if (std::abs(right) > cHalfSector) Hold(right > 0? EKey::Right : EKey::Left);
}

bool PilotControls::MoveTo(const Vec3 &inPlace)
{
	static constexpr float cCoastingTime = 0.28f, cReach = 0.3f, cStanding = 0.5f;
	const Vec3 way = Senses::Flatten(inPlace - Senses::GetFeet()), velocity = Senses::Flatten(Senses::GetPlayer().Controller->Velocity());
	if (way.GetLength() < cReach && velocity.GetLength() < cStanding) return true;
	const Vec3 shortfall = way - velocity * cCoastingTime;
	if (shortfall.GetLength() > cReach / 2) Move(shortfall);
	return false;
}

void PilotControls::Tap(EKey inKey, double inPause)
{
	Key &key = GetKey(inKey);
	if (key.m_Pause.RestartIfDue(inPause)) key.m_Tap.Start(cTapTime);
}

void PilotControls::Send(double inFrameTime)
{
	for (size_t i = 0; i < m_Keys.size(); ++i)
	{
		Key &key = m_Keys[i];
		const bool isDown = std::exchange(key.m_IsWanted, false) || key.m_Tap.IsRunning();
		if (std::exchange(key.m_IsDown, isDown) != isDown) Input::Play::Hold(cKeyNames[i], isDown? 1 : 0);
	}

	// The game smooths the mouse over some frames, so the whole turn at once would overshoot
	static constexpr float cPartPerSecond = 30, cLargestPart = 0.7f;
	Vec2 turn = std::exchange(m_Turn, { }) * std::min(cLargestPart, cPartPerSecond * float(inFrameTime));
	const float most = cTurnSpeed * float(inFrameTime);
	if (turn.GetLength() > most) turn = turn * (most / turn.GetLength());
	Input::Play::MoveMouse(turn * (1 / cDegreesPerPixel));
}

void PilotControls::LetGo()
{
	for (Key &key : m_Keys)
	{
		key.m_IsWanted = false;
		key.m_Tap.Stop();
	}
	m_Turn = { };
	Send(0);
}
