#pragma once
#include "tools/pilot/Habits.h"
#include "tools/pilot/PilotControls.h"
#include "tools/pilot/ThreatTracker.h"
#include <random>

/// Chooses the weapon, aims with an unsteady hand, fires and reloads
class Gunner
{
public:
						Gunner(PilotControls &ioControls, uint64_t inSeed)	: m_Controls(ioControls), m_Random(uint32_t(inSeed)) { }

	static bool			IsArmed();											///< With anything that can do harm
	static bool			HasRounds();
	static float		GetRange();											///< Of the weapon in hand, in metres
	static bool			WantsContact();										///< It has to be brought close, and is ready

	bool				ShootAt(const Vec3 &inPoint);						///< One frame; true while he is on target and in range
	void				UseAids(const ThreatTracker &inThreats, const Threat &inTarget, Habits inHabits);	///< Slow motion, the paralyzer's button, grenades
	void				Rest();												///< One frame without a target

private:
	bool				TakeBestWeapon();									///< False while he is still changing
	Vec3				GetLead(const Vec3 &inWay);
	Vec3				GetTremor(const Vec3 &inWay);
	void				PullTrigger(float inDistance);

	PilotControls &		m_Controls;
	std::mt19937		m_Random;											///< His own, so that he doesn't change the game's chances
	Vec2				m_Tremor;											///< Degrees
	Vec3				m_LastWay, m_Drift;									///< To the target, and how fast that changes
	PilotTimer			m_Steady, m_Pull, m_Cycle, m_Alert;
};
