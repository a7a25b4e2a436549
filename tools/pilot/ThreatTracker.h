#pragma once
#include "game/perception/IBrain.h"
#include "tools/pilot/Habits.h"
#include "tools/pilot/Senses.h"

/// A living enemy, or a turret that fires at the player
struct Threat
{
	Ref<IBrain>			m_Brain;
	Vec3				m_Feet;
	float				m_Distance = 0;
	bool				m_IsInBattle = false;
	bool				m_WasSeen = false;
	bool				m_IsChestInSight = false, m_IsHeadInSight = false;
	bool				m_Shoots = false;									///< A turret, the minigun, the boss
	bool				m_IsLoud = false;									///< The boss: no combatant, but heard like one
	bool				m_CallsForCover = false;							///< The boss's charge grows
	bool				m_HasMissilesOut = false;							///< The boss's fly
	bool				m_IsCharging = false;								///< Its special attack is under way
	bool				m_IsShielded = false;								///< The boss heals: rounds would be wasted
	double				m_InSightSince = 0;
	float				m_Health = 0;
	double				m_SecondsUnharmed = 0;								///< Despite his efforts
	PilotTimer			m_GivenUp;											///< His shots did nothing to it
	PilotTimer			m_JustSeen;
	PilotTimer			m_JustOnScreen;										///< It was before his eyes, not only heard

	bool				IsInSight() const									{ return m_IsChestInSight || m_IsHeadInSight; }
	bool				HasHisAttention() const;							///< On the screen, at his throat, or firing at him
	bool				HasSunkIn() const;									///< He has had the time to react to it
	Vec3				GetAimPoint(Habits inHabits = { }) const;
};

/// Whom the pilot knows of. He notices who is in front of him, near, or noisy, and needs a moment to react: a longer one to a noise
class ThreatTracker
{
public:
	void				Update();											///< Each frame; he looks round ten times a second
	const std::vector<Threat> &GetAll() const								{ return m_Threats; }
	Threat *			GetTarget();										///< The one in sight to shoot at
	const Threat *		FindPrey() const;									///< The nearest one that he has seen or that fights, in sight or not
	bool				HasJustKilled() const								{ return m_JustKilled.IsRunning(); }	///< He has yet to see it fall
	bool				IsGunAbout() const;									///< A turret or a minigun fights nearby
	int					CountInSight(float inDistance) const;
	static void			NoteEffort(Threat &ioThreat, double inSeconds);		///< He gives up for a while on one that he can't harm

private:
	void				Add(IBrain &inBrain);
	static void			LookAt(Threat &ioThreat);

	std::vector<Threat>	m_Threats;
	std::vector<IBrain *> m_Brains;											///< Kept for its memory
	Ref<IBrain>			m_Target;
	PilotTimer			m_Glance, m_JustKilled;
};
