#include "tests/support/UnhurtMissionTest.h"

namespace
{
	struct Daily00Test : UnhurtMissionTest
	{
		Daily00Test() : UnhurtMissionTest("Daily00") { }
	};
}

TEST_F(Daily00Test, OnlyTheCodesOpenTheWay)
{
	ASSERT_EQ(WalkUpTo("use \"Checkin Keypad"), "");
	EXPECT_EQ(Play("expect Baggage-Checkin Toggle_Animation_Component.Enabled = false"), "");
	ASSERT_EQ(WalkUpTo("use \"Lounge Keypad"), "");
	EXPECT_EQ(Play(R"(
		expect Checkin-Lounge Toggle_Animation_Component.Enabled = false
		expect Checkin-Screening Toggle_Animation_Component.Enabled = false)"), "");
}

TEST_F(Daily00Test, WhoRunsAheadIsNeverStalled)
{
	ASSERT_EQ(WalkUpTo("# The lounge"), "");
	EXPECT_EQ(Play(R"(
		run "Tower Window"
		expect "DAY00_P_Obj3: Finished"
		fight
		use "Tower Terminal/Terminal"
		use "Tower Keypad/Keypad"
		expect InGameMenu.m_View = Summary in 20)"), "");
}

TEST_F(Daily00Test, TheTerminalAloneEndsNothing)
{
	ASSERT_EQ(WalkUpTo("use \"Tower Keypad"), "");
	EXPECT_EQ(Collect({ "Suits", "Kiosk", "Lounge", "Checkin", "Sorting", "Office" }, { "Crew", "Kiosk" }, { }), "");
	EXPECT_EQ(WalkUpTo(), "");
}

TEST_F(Daily00Test, WhoIsRevivedAsADoorOpensGoesOn)
{
	ASSERT_EQ(WalkUpTo("guard until \"DAY00_P_Obj2"), "");
	ASSERT_EQ(DieAndRevive(), "");
	EXPECT_EQ(WalkUpTo(), "");
}

TEST_F(Daily00Test, WhoTriesTheKeypadFirstIsStillLedToItsCode)
{
	ASSERT_EQ(WalkUpTo("use \"Office Terminal"), "");
	EXPECT_EQ(Play(R"(
		go "/Deck/Checkin Keypad/Marker" within 0.5
		go "Office Door"
		expect "/Deck/Office Terminal/Marker/Helper" ObjectiveHelper.enabled in 1
		use "Office Terminal/Terminal"
		expect "/Deck/Checkin Keypad/Marker/Helper" ObjectiveHelper.enabled in 1
		use "Checkin Keypad/Keypad"
		expect "/Deck/Checkin Keypad/Marker" exists = false in 2)"), "");
}
