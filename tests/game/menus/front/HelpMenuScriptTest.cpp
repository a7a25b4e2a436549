#include "engine/input/Input.h"
#include "tests/game/menus/FrontEnd.h"

using HelpMenuScriptTest = FrontEnd;

TEST_F(HelpMenuScriptTest, TheHelpBeginsWithTheDeviceInHand)
{
	const std::pair<const char *, std::function<void ()>> cCases[] =
	{
		{ "Keys", []() { Tap("R"); } },
		{ "Touch", []() { Drag({ 600, 20 }, { 600, 20 }); } },
		{ "Gamepad", []() { Input::Play::ConnectPad("Pad"); Run(6); Tap("Pad Y"); } },
	};
	Open();
	for (const auto &[card, use] : cCases)
	{
		use();
		Open("Help");
		EXPECT_EQ(Get("HelpListGrid").GetChildren().front()->GetName(), card);
	}
}
