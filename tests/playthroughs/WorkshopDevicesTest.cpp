#include "engine/harness/Rehearsal.h"
#include "game/world/devices/InteractiveMiniGameKeyPad.h"
#include "game/world/minigames/HackingMiniGame.h"
#include "tests/support/WorldTest.h"

struct WorkshopDevicesTest : WorldTest, testing::WithParamInterface<const char *> { };

TEST_P(WorkshopDevicesTest, Rehearsal)
{
	EXPECT_EQ(Rehearsal("Workshop").Play(Text("play Devices/", GetParam())), "");
}

INSTANTIATE_TEST_SUITE_P(, WorkshopDevicesTest,
	testing::Values("Supplies", "Fight", "Death", "Rides", "Touch", "Gamepad"), [](const auto &inCase) { return inCase.param; });

/// Symbols and code are left to chance, so the clicks are chosen here
TEST_F(WorkshopDevicesTest, FromTheFirstButtonToTheExit)
{
	Rehearsal workshop("Workshop");
	ASSERT_EQ(workshop.Play(R"(
		play Devices/Shutter
		walk to 0 0 16.5 within 0.3
		hold Vertical 1 for 1
		expect /Player at.z < 17
		walk to -3 0 11 within 0.3
		walk to -3 0 12.5 within 0.3
		wait 0.3
		look at -3 1.2 13.5
		press Use
		click HackBtn in 3)"), "");

	const HackingMiniGame &hacking = *World::FindFirst<HackingMiniGame>();
	for (int digit = 0; digit < 4; ++digit)
	{
		ASSERT_TRUE(workshop.RunUntil(5, [&hacking]() { return hacking.GetWantedButton() != nullptr; }));
		hacking.GetWantedButton()->SetName(Text("Wanted", digit));			// All keys have the same name
		ASSERT_EQ(workshop.Play(Text("wait 0.6\nclick Wanted", digit)), "");
	}
	ASSERT_EQ(workshop.Play(R"(
		expect /Devices/Security/Terminal InteractiveMiniGameHacking.m_Solved in 8
		walk to 1.95 0 16 within 0.3
		wait 0.3
		look at /Devices/Security/Keypad
		press Use
		wait 1.5)"), "");

	for (const char digit : World::FindFirst<InteractiveMiniGameKeyPad>()->TheNumber) ASSERT_EQ(workshop.Play(Text("click Key", digit, "\nwait 0.2")), "");
	EXPECT_EQ(workshop.Play(R"(
		expect "/Devices/Security/Force Field" ForceField.m_IsOpen in 5
		walk to 0 0 16 within 0.3
		walk to 0 0 21 within 0.3
		expect "Objective AW00_P_Obj2: Finished"
		play Devices/Kick
		walk to 0 0 38 within 0.3
		hold Vertical 1
		expect InGameMenu.m_View = Summary in 6)"), "");
}
