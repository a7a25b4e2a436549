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
	bool				m_Shoots = false;									///< True for turrets, the minigun and the boss
	float				m_TurretRange = 0;									///< Metres within which it shoots; 0 for all but turrets
	bool				m_IsFiring = false;									///< A turret whose bullets fly at somebody
	bool				m_IsLoud = false;									///< True for the boss, who isn't a combatant but can be heard like one
	bool				m_CallsForCover = false;							///< The boss's charge is growing
	bool				m_HasMissilesOut = false;							///< The boss's missiles are flying
	bool				m_IsCharging = false;								///< Its special attack is under way
	bool				m_IsShielded = false;								///< The boss is healing behind his shield, so shots would be wasted
	double				m_InSightSince = 0;
	float				m_Health = 0;
	double				m_SecondsUnharmed = 0;								///< Seconds of shooting at it without an effect
	PilotTimer			m_GivenUp;											///< Runs while he ignores it, since his shots had no effect
	PilotTimer			m_JustSeen;
	PilotTimer			m_JustOnScreen;										///< Runs after it was visible, not only heard

	bool				IsTurret() const									{ return m_TurretRange > 0; }
	bool				IsInSight() const									{ return m_IsChestInSight || m_IsHeadInSight; }
	bool				HasHisAttention() const;							///< True when it is on the screen, close to him, or firing at him
	bool				HasSunkIn() const;									///< True when he has had the time to react to it
	Vec3				GetAimPoint(Habits inHabits = { }) const;
};

/// The enemies that the pilot has noticed. He notices those in front of him, near him, or noisy ones, and needs a moment to react, which is longer for noises
class ThreatTracker
{
public:
	void				Update();											///< Call it in each frame. He looks around ten times a second
	const std::vector<Threat> &GetAll() const								{ return m_Threats; }
	Threat *			GetTarget();										///< Returns a visible enemy to shoot at
	void				PlayAsBeginner()									{ m_IsBeginner = true; }	///< Late, and always at the nearest enemy
	const Threat *		FindPrey() const;									///< Returns the nearest enemy that he has seen or that fights, visible or not
	/// True for a moment after a kill, until he has noticed it
	bool				HasJustKilled() const								{ return m_JustKilled.IsRunning(); }
	bool				IsGunAbout() const;									///< True when a turret or a minigun fights nearby
	int					CountInSight(float inDistance) const;
	static void			NoteEffort(Threat &ioThreat, double inSeconds);	///< Counts shooting without an effect. After some time he gives up
	static void			GiveUp(Threat &ioThreat);							///< He ignores the enemy for a while

private:
	void				Add(IBrain &inBrain);
	void				LookAt(Threat &ioThreat) const;

	std::vector<Threat>	m_Threats;
	std::vector<IBrain *> m_Brains;											///< A member only to keep its memory
	Ref<IBrain>			m_Target;
	PilotTimer			m_Glance, m_JustKilled;
	bool				m_IsBeginner = false;
};
