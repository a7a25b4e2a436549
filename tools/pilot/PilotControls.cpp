#include "tools/pilot/PilotControls.h"
#include "engine/core/Clock.h"
#include "game/player/rig/fp_FPSController.h"
#include "game/player/rig/fp_FPSPlayer.h"

void PilotControls::TakeUp(PilotDevice::EKind inDevice)
{
	m_Device->LetGo();
	m_Device = PilotDevice::Make(inDevice);
	m_Kind = inDevice;
}

static Vec2 GetAngles(const Vec3 &inWay) { return { ToDegrees(std::atan2(inWay.x, inWay.z)), ToDegrees(std::atan2(inWay.y, std::hypot(inWay.x, inWay.z))) }; }

float PilotControls::LookAt(const Vec3 &inPoint)
{
	const Vec2 turn = GetAngles(inPoint - Senses::GetEyes()) - GetAngles(Senses::GetGaze());
	m_Wishes.m_Turn = { SignedAngle(turn.x), turn.y };
	return m_Wishes.m_Turn.GetLength();
}

void PilotControls::Move(const Vec3 &inDirection)
{
	const Vec3 way = Senses::Flatten(inDirection).GetNormalized(), ahead = Senses::Flatten(Senses::GetGaze()).GetNormalized();
	Push({ way.Dot(cUp.Cross(ahead)), way.Dot(ahead) });
}

bool PilotControls::MoveTo(const Vec3 &inPlace)
{
	static constexpr float cCoastingTime = 0.28f, cReach = 0.3f, cStanding = 0.5f, cWalkingSpeed = 4.3f;
	const Vec3 way = Senses::Flatten(inPlace - Senses::GetFeet()), velocity = Senses::Flatten(Senses::GetPlayer().Controller->Velocity());
	if (way.GetLength() < cReach && velocity.GetLength() < cStanding) return true;
	const Vec3 shortfall = way - velocity * cCoastingTime;
	// At a low frame rate, a correction that is shorter than one frame's movement would lead the pilot past its goal again and again
	const float step = cWalkingSpeed * float(Clock::RealDelta());
	if (shortfall.GetLength() > std::max(cReach / 2, step * 0.7f)) Move(shortfall);
	return false;
}

void PilotControls::Tap(EKey inKey, double inPause)
{
	TappedKey &key = m_Taps[size_t(inKey)];
	if (key.m_Pause.RestartIfDue(inPause)) key.m_Tap.Start(m_Device->GetTapTime(inKey));
}

/// Returns which fraction of the missing turn to send in this frame. The game spreads each turn of the view over some frames. If each frame sent all that is
/// missing, the view would turn too far
static float GetPartToSend(double inFrameTime)
{
	static constexpr float cPartPerSecond = 30, cLargestPart = 0.7f;
	return std::min(cLargestPart, cPartPerSecond * float(inFrameTime));
}

double PilotControls::GetTurnTime(double inFrameTime) { return inFrameTime / GetPartToSend(inFrameTime); }

double PilotControls::GetViewLag(double inFrameTime)
{
	static constexpr double cOfTheGame = 1 / 60.0;
	return cOfTheGame + GetTurnTime(inFrameTime);
}

void PilotControls::Send(double inFrameTime)
{
	PilotDevice::Wishes wishes = std::exchange(m_Wishes, { });
	for (size_t i = 0; i < m_Taps.size(); ++i) wishes.m_Keys[i] |= m_Taps[i].m_Tap.IsRunning();

	wishes.m_Turn = wishes.m_Turn * GetPartToSend(inFrameTime);
	const float most = cTurnSpeed * float(inFrameTime), length = wishes.m_Turn.GetLength();
	if (length > most) wishes.m_Turn = wishes.m_Turn * (most / length);
	m_Device->Send(wishes, inFrameTime);
}

void PilotControls::LetGo()
{
	m_Wishes = { };
	for (TappedKey &key : m_Taps) key.m_Tap.Stop();
	m_Device->LetGo();
}
