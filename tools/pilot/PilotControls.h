#pragma once
#include "tools/pilot/PilotDevice.h"
#include "tools/pilot/Senses.h"

/// The pilot's wishes for its device. In each frame, keys that the pilot no longer asks for are released
class PilotControls
{
public:
	using EKey = PilotDevice::EKey;

	static constexpr double cReactionTime = 0.3,							///< Seconds that the pilot needs to react
		cBeginnersDelay = 0.5;												///< Seconds by which a beginner reacts later
	static constexpr float cTurnSpeed = 360;								///< Most degrees a second

	void				TakeUp(PilotDevice::EKind inDevice);
	PilotDevice::EKind	GetDevice() const									{ return m_Kind; }

	float				LookAt(const Vec3 &inPoint);						///< Turns the view towards a point. Returns the degrees that are left to turn
	void				LookAlong(const Vec3 &inDirection)					{ LookAt(Senses::GetEyes() + inDirection); }
	static double		GetTurnTime(double inFrameTime);					///< Seconds that the view needs for a turn, since the turn is sent in parts
	static double		GetViewLag(double inFrameTime);						///< Seconds by which the view is behind a moving target
	void				Move(const Vec3 &inDirection);
	/// Walks straight to a place and slows down in time. Returns true when the pilot stands there
	bool				MoveTo(const Vec3 &inPlace);
	/// Sets the direction for walking: to the right, and forward
	void				Push(const Vec2 &inWay)								{ m_Wishes.m_Walk = inWay; }
	void				Hold(EKey inKey)									{ m_Wishes.m_Keys[size_t(inKey)] = true; }
	void				Tap(EKey inKey, double inPause = 0.5);				///< Taps a key, which then can't be tapped again for inPause seconds

	void				Send(double inFrameTime);							///< Call it before each frame
	void				LetGo();

private:
	struct TappedKey { PilotTimer m_Tap, m_Pause; };

	PilotDevice::EKind	m_Kind = PilotDevice::EKind::Keys;
	std::unique_ptr<PilotDevice> m_Device = PilotDevice::MakeKeys();
	PilotDevice::Wishes	m_Wishes;
	std::array<TappedKey, size_t(EKey::Count)> m_Taps;
};
