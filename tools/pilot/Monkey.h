#pragma once
#include "engine/harness/Rehearsal.h"
#include "tools/pilot/Senses.h"
#include <random>

/// Works keys, mouse, touches and a gamepad at random
class Monkey
{
public:
	explicit			Monkey(Rehearsal &ioStage);

	/// Returns the seconds that he played: fewer when the level's scene has gone meanwhile
	double				Play(double inSeconds);
	double				Roll(double inMin, double inMax);					///< His chance is his own, so the game's stays as the seed made it

private:
	bool				IsDue(double inTimesPerSecond);
	void				WorkKeys();
	void				WorkMouse();
	void				WorkPad();
	void				WorkFinger();
	std::optional<Vec2>	PickTouch();

	Rehearsal &			m_Stage;
	std::mt19937_64		m_Chance;
	std::vector<double>	m_KeyReleaseTimes;									///< 0 while that key is up
	Vec2				m_TurnSpeed;										///< Pixels a second
	std::optional<Vec2>	m_Finger;
	bool				m_HasPad = false;
};
