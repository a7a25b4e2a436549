#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/core/Text.h"
#include "engine/harness/Rehearsal.h"
#include "engine/harness/Script.h"
#include "tools/pilot/Outfit.h"
#include "tools/pilot/Pilot.h"
#include <cstdio>
#include <iostream>
#include <stdexcept>

static constexpr const char *cUsage =
	"rehearse [--seed N] [--step SECONDS] [--size WxH] [--pictures DIR] [--outfit NAME] [--character NAME] [--difficulty NAME] SCENE [SCRIPT]\n"
	"Plays a scene without a person. docs/rehearse.md tells what a script can do; \"-\" plays the lines that you type\n";

struct Order
{
	std::string			m_Scene, m_Script;
	Rehearsal::Settings	m_Settings{ .m_Prints = true };
	Outfit				m_Outfit;
};

static bool ReadOption(std::string_view inName, std::string_view inValue, Rehearsal::Settings &ioSettings, Outfit &ioOutfit)
{
	int64_t seed;
	if (inName == "--outfit") { ioOutfit.m_Name = inValue; return !inValue.empty(); }
	if (inName == "--character") return FromName(inValue, ioOutfit.m_Character.emplace());
	if (inName == "--difficulty") return FromName(inValue, ioOutfit.m_Difficulty.emplace());
	if (inName == "--pictures") { ioSettings.m_Pictures = inValue; return !inValue.empty(); }
	if (inName == "--step") return FromText(inValue, ioSettings.m_Step) && ioSettings.m_Step > 0 && ioSettings.m_Step <= Clock::cLongestFrame;
	if (inName == "--seed") { const bool isGood = FromText(inValue, seed) && seed >= 0; if (isGood) ioSettings.m_Seed = seed; return isGood; }
	if (inName != "--size") throw std::runtime_error(Text("there is no option ", inName));
	const size_t by = std::min(inValue.find('x'), inValue.size());
	return FromText(inValue.substr(0, by), ioSettings.m_Width) && by < inValue.size() && FromText(inValue.substr(by + 1), ioSettings.m_Height) && ioSettings.m_Width > 0 && ioSettings.m_Height > 0;
}

static Order ReadOrder(int inNum, char **inTexts)
{
	Order order;
	std::vector<std::string> names;
	for (int i = 1; i < inNum; ++i)
	{
		const std::string text = inTexts[i];
		if (!text.starts_with("--")) names.push_back(text);
		else if (const std::string value = i + 1 < inNum? inTexts[i + 1] : ""; ReadOption(text, value, order.m_Settings, order.m_Outfit)) ++i;
		else throw std::runtime_error(Text(text, " can't be \"", value, "\""));
	}
	if (names.empty() || names.size() > 2) throw std::runtime_error(names.empty()? "which scene?" : Text("\"", names[2], "\" is too much"));
	order.m_Scene = names[0];
	if (names.size() == 2) order.m_Script = names[1];
	return order;
}

static std::string PlayTyped(Rehearsal &ioRehearsal)
{
	std::string problems;
	int number = 1;
	for (std::string line; std::getline(std::cin, line); ++number)
		if (const std::string problem = ioRehearsal.Play(line, "typed", number); !problem.empty())
		{
			std::puts(problem.c_str());
			problems = "not every line did what it should";
		}
	return problems;
}

static std::string Play(const Order &inOrder)
{
	const std::string script = inOrder.m_Script.empty()? "wait 2" : inOrder.m_Script == "-"? "" : Script::Find(inOrder.m_Script);
	Rehearsal rehearsal(inOrder.m_Scene, inOrder.m_Outfit.AddTo(inOrder.m_Settings, script));
	const std::string problem = inOrder.m_Script == "-"? PlayTyped(rehearsal) : rehearsal.Play(script, inOrder.m_Script);
	if (rehearsal.m_Actor != nullptr) std::puts(Pilot::Of(rehearsal).GetTally().GetText().c_str());
	return problem;
}

int main(int inNum, char **inTexts)
{
	Order order;
	try { order = ReadOrder(inNum, inTexts); }
	catch (const std::exception &e)
	{
		std::fprintf(stderr, "%s\n\n%s", e.what(), cUsage);
		return 2;
	}
	App::FindContent();
	std::string problem;
	try { problem = Play(order); }
	catch (const std::exception &e) { problem = e.what(); }
	std::puts(problem.empty()? "All went well" : problem.c_str());
	return problem.empty()? 0 : 1;
}
