#include "game/player/controls/ControlNames.h"
#include "tests/support/LevelTest.h"

using ControlNamesTest = LevelTest;

TEST_F(ControlNamesTest, AHintNamesTheControlsOfTheDeviceInUse)
{
	const struct { const char *m_Input, *m_Wanted; } cases[] =
	{
		{ "press R", "[FFA62B]W A S D[-], [FFA62B]R[-], [FFA62B]LEFT CLICK[-]" },
		{ "touch 0.6 0.8 for 0.1", "[FFA62B]LEFT THUMB[-], [FFA62B]RELOAD BUTTON[-], [FFA62B]FIRE BUTTON[-]" },
		{ "wait 1 \n plug \n press \"Pad Y\"", "[FFA62B]LEFT STICK[-], [FFA62B]Y[-], [FFA62B]RIGHT TRIGGER[-]" },
	};
	for (const auto &[input, wanted] : cases)
	{
		Play(input);
		EXPECT_EQ(ControlNames::Fill("<Move>, <Reload>, <Fire>", ControlNames::GetDeviceInUse()), wanted) << "after " << input;
	}
}

TEST_F(ControlNamesTest, OtherBracketsStay)
{
	EXPECT_EQ(ControlNames::Fill("1 < 2 <Use> <Nothing> <", EDevice::Keys), "1 < 2 [FFA62B]E[-] <Nothing> <");
}

TEST_F(ControlNamesTest, EachWayHasItsKeyAndEachDeviceItsText)
{
	EXPECT_EQ(ControlNames::Fill("<ForwardKey><LeftKey><RightKey>", EDevice::Keys), "[FFA62B]W[-][FFA62B]A[-][FFA62B]D[-]");
	const DeviceTexts texts{ .m_Touch = "fingers", .m_Keys = "keys", .m_Gamepad = "gamepad" };
	EXPECT_EQ(texts.Get(EDevice::Keys) + " " + texts.Get(EDevice::Gamepad) + " " + texts.Get(EDevice::Fingers), "keys gamepad fingers");
}
