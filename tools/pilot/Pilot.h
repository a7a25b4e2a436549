#pragma once
#include "engine/harness/Rehearsal.h"
#include "game/weapons/inventory/WeaponDefs.h"
#include "tools/pilot/Footwork.h"
#include "tools/pilot/Gunner.h"
#include "tools/pilot/Interruptions.h"
#include "tools/pilot/PlayWatch.h"
#include "tools/pilot/StoryWatch.h"
#include "tools/pilot/RouteFollower.h"
#include "tools/pilot/SupplyFinder.h"
#include "tools/pilot/Tally.h"
#include <map>

class HackingMiniGame;
class InteractiveMiniGameKickDoor;
class KeyPad;

/// Plays the game as a person would, by the player's devices alone (docs/pilot.md). Each order runs frames until it is done, and throws when it can't be.
/// Pilot.cpp: the frame and fights. PilotTravel.cpp: ways and devices. PilotScreens.cpp: menus and minigames. PilotArmory.cpp: shopping
class Pilot final : public Rehearsal::Actor
{
public:
	enum class EPace : uint8_t { Fight, Run };								///< Whether he stops for enemies, or only shoots as he goes
	using Done = std::function<bool ()>;

	explicit			Pilot(Rehearsal &ioStage);
	static Pilot &		Of(Rehearsal &ioStage);								///< Made at the first call
	const Tally &		GetTally() const									{ return m_Tally; }
	void				SetMostRestarts(int inCount)						{ m_MostRestarts = inCount; }
	void				TakeUp(EHabit inHabit);
	bool				Has(EHabit inHabit) const							{ return m_Habits.Has(inHabit); }
	bool				IsInHurry() const									{ return Has(EHabit::Hurry) && m_NumRestarts < 2; }	///< Two deaths teach him better
	void				Watch()												{ m_IsWatched = true; }	///< From now on all that a player would complain about is an error

	/// Frames an order: waits for a player, sets the time limit, lets go of all keys afterwards. The end of the level ends the order
	void				Carry(double inSeconds, const std::function<void ()> &inOrder);

	// ---- Orders
	void				Go(const Vec3 &inPlace, float inWithin, EPace inPace);
	void				Use(SceneObject &ioThing);
	void				Shoot(SceneObject &ioThing, const Done &inIsDone);	///< Without inIsDone, until it is destroyed
	void				Fight(const Done &inIsDone);						///< Without inIsDone, until the battle is over
	void				Guard(const Done &inIsDone);						///< Stays where he is, but for evading
	void				Follow(const Done &inIsDone);						///< Without inIsDone, to the last marker that is shown
	void				Survive();

	// ---- Orders for menus, which need no Carry
	void				Continue(double inSeconds);							///< Leaves the summary, or the armory
	void				BuyWeapon(WeaponDefs::WeaponID inWeapon);
	void				BuySupplies();
	void				SaveUpFor(WeaponDefs::WeaponID inWeapon);			///< Rounds; that weapon as soon as he can pay for it; after that, its upgrades

	static Vec3			GetPlaceOf(SceneObject &inThing);					///< Where to walk for it: the floor of a room, the middle of a zone
	const Vec3 *		FindRemovedMarker(const std::string &inName) const;	///< Where it stood. The game removes a marker that he has passed

	std::function<void ()> m_AfterFrame;									///< Whoever plays the frame. What it throws ends the present order

private:
	struct LevelEnded { };

	// ---- The frame
	void				OnFrame() override;
	void				EnterLevel();
	void				Frame();											///< Sends the controls, and deals with what takes them away
	void				RunFrame();											///< The first half of that
	void				Wait(double inSeconds);
	void				TakeBreak();										///< In the pause menu
	[[noreturn]] void	Fail(std::string_view inWhy) const;

	// ---- Fights
	bool				React(EPace inPace);								///< True when enemies or an errand have taken this frame
	void				Engage(Threat &ioTarget);
	bool				FetchSupplies();
	void				LookRound();
	bool				Hunt();												///< False when he knows of nobody

	// ---- Ways and devices
	void				Advance(const Vec3 &inGoal);						///< One frame on the way there, or a whole kicked door or ride
	void				FailIfStuck(const Vec3 &inGoal) const;
	Vec3				HugWall(const Vec3 &inWay) const;
	void				StepTo(const Vec3 &inPlace);						///< Straight, where there is no walkable ground
	void				Ride(LiftRide inRide);
	void				Press(SceneObject &ioThing, float inReach);
	void				PressUse(const Vec3 &inPoint);						///< Once the prompt shows
	void				PickUp(SceneObject &ioThing);
	void				Kick(InteractiveMiniGameKickDoor &ioDoor);

	// ---- Screens
	void				HandleScreens();
	void				HandleDeath();
	void				DodgeBlow();
	static bool			IsInArmory();
	void				EnterArmory();
	void				BuyRounds();
	void				BuyUpgrades();
	void				LeaveArmory();
	void				PrintMission() const;
	void				LeaveSummary();
	void				Augment();
	void				Hack(HackingMiniGame &inScreen);
	void				TypeCode(KeyPad &inScreen);
	bool				Click(std::string_view inWidget);					///< False when it is out of reach
	void				PressAt(const Vec2 &inPixels);
	void				Touch(const Vec2 &inPixels);
	void				PressByFocus(const Vec2 &inPixels);					///< With a gamepad
	void				Swipe(const Vec2 &inFrom, const Vec2 &inWay);

	Rehearsal &			m_Stage;
	PilotControls		m_Controls;
	RoutePlanner		m_Planner;
	RouteFollower		m_Follower{ m_Planner };
	ThreatTracker		m_Threats;
	Gunner				m_Gunner;
	Footwork			m_Footwork;
	SupplyFinder		m_Supplies{ m_Planner };
	Interruptions		m_Interruptions;
	Habits				m_Habits;
	PlayWatch			m_Watch;
	StoryWatch			m_StoryWatch;
	bool				m_IsWatched = false;
	Tally				m_Tally;
	Tally				m_TallyBeforeMission;
	float				m_CreditsBeforeMission = 0;

	Ref<SceneObject>	m_Body;												///< The player of the level that he knows
	std::map<std::string, Vec3> m_MarkerPlaces;								///< By name
	double				m_Deadline = 0;
	std::string			m_Activity;											///< What he waits for, should time run out
	bool				m_IsAiming = false;									///< In this frame, so walking doesn't turn him
	bool				m_IsOperating = false;								///< A kick door or a lift; the way to its button starts no other
	bool				m_HasLeftScreen = false;							///< Of the minigame that he is to solve, because he was called away
	int					m_NumPresses = 0;									///< Of the use button
	int					m_NumRestarts = 0, m_MostRestarts = 3;				///< Of one mission
};
