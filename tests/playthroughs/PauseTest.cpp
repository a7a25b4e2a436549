#include "engine/harness/Rehearsal.h"
#include "game/menus/ingame/InGameMenu.h"
#include "game/player/PlayerStatus.h"
#include "game/weapons/inventory/Inventory.h"
#include "tests/support/LevelState.h"
#include "tests/support/WorldTest.h"
#include "tools/pilot/Outfit.h"

using WeaponID = WeaponDefs::WeaponID;

namespace
{
	struct Moment
	{
		const char *	m_Name, *m_Scene, *m_Script;
		WeaponID		m_Weapon = WeaponID::AK48;								///< Weapon that the player takes in hand. By default, the one already in hand
	};

	constexpr Moment cMoments[] =
	{
		{ "AnArenasFight", "Nexus", "wait 22" },
		{ "ABrutesCharge", "Bestiary", "play Heavies/CallBrute \n look at /Nearest in 0.4 \n wait 2" },
		{ "ABrutesGrip", "Bestiary", "play Heavies/CallBrute \n look at /Nearest in 0.4 \n expect Swipe active in 15" },
		{ "TheBoss", "Bestiary", "play Heavies/CallBoss \n wait 8" },
		{ "AThrownGrenade", "Range", " set /Player at = 4.05 0 32.1 \n wait 4 \n set /Player at = 0 0 34 \n wait 1 \n press G \n wait 1" },
		{ "Shots", "Range", " look 0 -60 \n hold \"Mouse 1\" 1 for 0.5" },
		{ "AnArrow", "Range", "wait 1 \n look 0 -30 \n hold \"Mouse 1\" 1 for 1.2", WeaponID::Bow },
		{ "SlowTime", "Bestiary", "play Heavies/CallBrute \n press SpecialAbility \n wait 1.5" },
	};

	/// While the game is paused, nothing in the level moves, is hurt or counts time, however long the pause lasts
	struct PauseTest : WorldTest, testing::WithParamInterface<Moment>
	{
		/// Returns false for the HUD and its menus, which go on during a pause, and for sounds that are heard everywhere, which play on
		static bool		IsOfLevel(const Component &inPart)
		{
			const std::string path = inPart.GetObject().GetPath();
			return path.find("/!GameHUD/") == std::string::npos && !path.ends_with("/_TempSound");
		}
		static bool		IsNeverStill(const std::string &inWhat)				{ return inWhat.ends_with(".m_Pitch"); }
		static LevelState GetState()										{ return LevelState::Take(EInactive::Skip, &IsOfLevel); }
	};
}

TEST_P(PauseTest, TheWorldStandsStill)
{
	Rehearsal stage(GetParam().m_Scene, Outfit{ "middle" }.AddTo({ }));
	stage.Run(1);
	PlayerStatus::m_Inventory->ActivateWeapon(GetParam().m_Weapon, true);
	ASSERT_EQ(stage.Play(GetParam().m_Script), "");
	ASSERT_EQ(stage.Play("press Escape \n expect InGameMenu.m_View = Pause"), "");
	const LevelState before = GetState();
	const double now = Clock::Now();
	ASSERT_EQ(stage.Play("wait 300"), "");
	EXPECT_EQ(Clock::Now(), now);
	EXPECT_EQ(LevelState::Compare(before, GetState(), std::equal_to<std::string>(), &IsNeverStill), "");
}

INSTANTIATE_TEST_SUITE_P(, PauseTest, testing::ValuesIn(cMoments), [](const auto &inCase) { return inCase.param.m_Name; });
