#pragma once
#include "tools/pilot/Senses.h"

/// The pilot's keys and mouse: his only way into the game. What he doesn't ask for again in a frame is let go
class PilotControls
{
public:
	enum class EKey : uint8_t { Forward, Back, Left, Right, Fire, Reload, SwitchWeapon, SlowTime, Grenade, Panic, Use, Kick, Crouch, Count };

	static constexpr double cReactionTime = 0.3;
	static constexpr float cTurnSpeed = 360;								///< Degrees a second

	float				LookAt(const Vec3 &inPoint);						///< Turns towards it; returns the degrees that are missing
	void				LookAlong(const Vec3 &inDirection)					{ LookAt(Senses::GetEyes() + inDirection); }
	void				Move(const Vec3 &inDirection);						///< By the nearest of the eight ways that the keys give
	bool				MoveTo(const Vec3 &inPlace);						///< Straight, and brakes in time; true when he stands there
	void				Hold(EKey inKey)									{ GetKey(inKey).m_IsWanted = true; }
	void				Tap(EKey inKey, double inPause = 0.5);				///< Nothing within inPause seconds of its last tap

	void				Send(double inFrameTime);							///< Before each frame
	void				LetGo();

private:
	struct Key
	{
		bool			m_IsWanted = false, m_IsDown = false;
		PilotTimer		m_Tap, m_Pause;
	};

	Key &				GetKey(EKey inKey)									{ return m_Keys[size_t(inKey)]; }

	std::array<Key, size_t(EKey::Count)> m_Keys;
	Vec2				m_Turn;												///< Degrees to the right and up
};
