#include "game/menus/widgets/DisplayAllButtonState.h"
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "engine/picture/Gui.h"

COMPONENT(DisplayAllButtonState);

static const char *Say(bool inIsTrue) { return inIsTrue? "True" : "False"; }

std::vector<std::string> DisplayAllButtonState::GetLines()
{
	static constexpr int cNumAxes = 10;
	static constexpr float cAtRest = 0.1f;
	std::vector<std::string> lines = Input::GetPads();
	lines.push_back(Text("anyKey: ", Say(Input::IsAnyHeld()), "|anyKeyDown: ", Say(Input::IsAnyPressed()), "|"));
	for (const std::string &name : Input::GetBusyKeys())
	{
		const Input::Key key(name);
		lines.push_back(Text(name, ": ", Say(Input::IsHeld(key)), "|", Say(Input::IsPressed(key)), "|", Say(Input::IsReleased(key)), "|"));
	}
	for (int n = 1; n <= cNumAxes; ++n)
	{
		const float forth = Input::GetRaw(Input::Axis(Text("JA", n, "+"))), back = Input::GetRaw(Input::Axis(Text("JA", n, "-")));
		if (std::abs(forth) > cAtRest || std::abs(back) > cAtRest) lines.push_back(Text("JA", n, ": ", forth, " | ", back));
	}
	return lines;
}

void DisplayAllButtonState::OnGui()
{
	static constexpr float cLineHeight = 22;
	Vec2 at{ 10, 10 };
	for (const std::string &line : GetLines())
	{
		Gui::Label(at, line);
		at.y += cLineHeight;
	}
}
