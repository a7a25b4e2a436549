#pragma once
#include "tools/pilot/PilotDevice.h"
#include "tools/pilot/Senses.h"

/// What the pilot wants of his device: his only way into the game. What he doesn't ask for again in a frame is let go
class PilotControls
{
public:
	using EKey = PilotDevice::EKey;

	static constexpr double cReactionTime = 0.3;
	static constexpr float cTurnSpeed = 360;								///< Degrees a second

	void				TakeUp(PilotDevice::EKind inDevice);
	PilotDevice::EKind	GetDevice() const									{ return m_Kind; }

	float				LookAt(const Vec3 &inPoint);						///< Turns towards it; returns the degrees that are missing
	void				LookAlong(const Vec3 &inDirection)					{ LookAt(Senses::GetEyes() + inDirection); }
	void				Move(const Vec3 &inDirection);
	bool				MoveTo(const Vec3 &inPlace);						///< Straight, and brakes in time; true when he stands there
	void				Push(const Vec2 &inWay)								{ m_Wishes.m_Walk = inWay; }	///< To the right and forward
	void				Hold(EKey inKey)									{ m_Wishes.m_Keys[size_t(inKey)] = true; }
	void				Tap(EKey inKey, double inPause = 0.5);				///< Nothing within inPause seconds of its last tap

	void				Send(double inFrameTime);							///< Before each frame
	void				LetGo();

private:
	struct TappedKey { PilotTimer m_Tap, m_Pause; };

	PilotDevice::EKind	m_Kind = PilotDevice::EKind::Keys;
	std::unique_ptr<PilotDevice> m_Device = PilotDevice::MakeKeys();
	PilotDevice::Wishes	m_Wishes;
	std::array<TappedKey, size_t(EKey::Count)> m_Taps;
};
