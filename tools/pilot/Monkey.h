#pragma once
#include "engine/harness/Rehearsal.h"
#include "tools/pilot/Senses.h"
#include <random>

/// Uses keys, mouse, touches and a gamepad at random
class Monkey
{
public:
	explicit			Monkey(Rehearsal &ioStage);

	/// Returns the seconds that the monkey has played: fewer than inSeconds if it has left or restarted the level
	double				Play(double inSeconds);
	double				Roll(double inMin, double inMax);				///< Uses the monkey's own random numbers, so that the game's depend only on the seed

private:
	bool				IsDue(double inTimesPerSecond);
	void				WorkKeys();
	void				WorkMouse();
	void				WorkPad();
	void				WorkFinger();
	std::optional<Vec2>	PickTouch();

	Rehearsal &			m_Stage;
	std::mt19937_64		m_Chance;
	std::vector<double>	m_KeyReleaseTimes;									///< For each key: when it is released, or 0 while it isn't held
	Vec2				m_TurnSpeed;										///< Pixels a second
	std::optional<Vec2>	m_Finger;
	bool				m_HasPad = false;
};
