#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/core/Text.h"
#include "engine/harness/Rehearsal.h"
#include "engine/harness/Script.h"
#include "tools/kit/MadeContent.h"
#include "tools/pilot/DullScreen.h"
#include "tools/pilot/MemoryRun.h"
#include "tools/pilot/Outfit.h"
#include "tools/pilot/Pilot.h"
#include "tools/pilot/SoundRecording.h"
#include <cstdio>
#include <iostream>
#include <stdexcept>

static constexpr const char *cUsage =
	"rehearse [--seed N] [--step SECONDS] [--size WxH] [--pictures DIR] [--outfit NAME] [--character NAME] [--difficulty NAME]\n"
	"         [--habit NAME]... [--watch] [--dull] [--monkey SECONDS] [--times N] [--sound FILE] SCENE [SCRIPT]\n"
	"Plays a scene without a person. docs/rehearse.md tells what a script can do; \"-\" plays the lines that you type\n";

struct Order
{
	std::string			m_Scene, m_Script, m_Sound;
	Rehearsal::Settings	m_Settings{ .m_Prints = true };
	Outfit				m_Outfit;
	bool				m_IsWatched = false, m_IsDull = false;
	float				m_MonkeySeconds = 0;
	int32_t				m_Times = 1;
};

static bool ReadOption(std::string_view inName, std::string_view inValue, Order &ioOrder)
{
	Rehearsal::Settings &settings = ioOrder.m_Settings;
	Outfit &outfit = ioOrder.m_Outfit;
	int64_t seed;
	if (inName == "--monkey") return FromText(inValue, ioOrder.m_MonkeySeconds) && ioOrder.m_MonkeySeconds > 0;
	if (inName == "--times") return FromText(inValue, ioOrder.m_Times) && ioOrder.m_Times > 0;
	if (inName == "--outfit") { outfit.m_Name = inValue; return !inValue.empty(); }
	if (inName == "--character") return FromName(inValue, outfit.m_Character.emplace());
	if (inName == "--difficulty") return FromName(inValue, outfit.m_Difficulty.emplace());
	if (inName == "--habit") return FromName(inValue, ioOrder.m_Outfit.m_Habits.emplace_back());
	if (inName == "--sound") { ioOrder.m_Sound = inValue; return !inValue.empty(); }
	if (inName == "--pictures") { settings.m_Pictures = inValue; return !inValue.empty(); }
	if (inName == "--step") return FromText(inValue, settings.m_Step) && settings.m_Step > 0 && settings.m_Step <= Clock::cLongestFrame;
	if (inName == "--seed")
	{
		const bool isGood = FromText(inValue, seed) && seed >= 0;
		if (isGood) settings.m_Seed = seed;
		return isGood;
	}
	if (inName != "--size") throw std::runtime_error(Text("there is no option ", inName));
	const size_t by = std::min(inValue.find('x'), inValue.size());
	return FromText(inValue.substr(0, by), settings.m_Width) && by < inValue.size()
		&& FromText(inValue.substr(by + 1), settings.m_Height) && settings.m_Width > 0 && settings.m_Height > 0;
}

static Order ReadOrder(int inNum, char **inTexts)
{
	Order order;
	std::vector<std::string> names;
	for (int i = 1; i < inNum; ++i)
	{
		const std::string text = inTexts[i];
		if (text == "--watch") order.m_IsWatched = true;
		else if (text == "--dull") order.m_IsDull = true;
		else if (!text.starts_with("--")) names.push_back(text);
		else if (const std::string value = i + 1 < inNum? inTexts[i + 1] : ""; ReadOption(text, value, order)) ++i;
		else throw std::runtime_error(Text(text, " can't be \"", value, "\""));
	}
	if (names.empty() || names.size() > 2) throw std::runtime_error(names.empty()? "which scene?" : Text("\"", names[2], "\" is too much"));
	order.m_Scene = names[0];
	if (names.size() == 2) order.m_Script = names[1];
	if (order.m_IsDull && order.m_Settings.m_Pictures.empty()) throw std::runtime_error("--dull needs --pictures");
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
	Rehearsal::Settings settings = inOrder.m_Outfit.AddTo(inOrder.m_Settings, script);
	std::unique_ptr<SoundRecording> sound;
	std::unique_ptr<DullScreen> dull;
	if (!inOrder.m_Sound.empty()) sound = std::make_unique<SoundRecording>(inOrder.m_Sound);
	if (inOrder.m_IsDull) dull = std::make_unique<DullScreen>(settings.m_Pictures);
	settings.m_AfterFrame = [&, step = settings.m_Step](double)
	{
		if (sound != nullptr) sound->Add(float(step));
		if (dull != nullptr) dull->OnFrame(step);
	};
	if (inOrder.m_Times > 1) return PlayAndWatchMemory(inOrder.m_Scene, settings, script, inOrder.m_Script, inOrder.m_Times);
	Rehearsal rehearsal(inOrder.m_Scene, settings);
	if (inOrder.m_IsWatched) Pilot::Of(rehearsal).Watch();
	for (EHabit habit : inOrder.m_Outfit.m_Habits) Pilot::Of(rehearsal).TakeUp(habit);
	const std::string along = inOrder.m_Script.empty()? "" : Text(" along \"", inOrder.m_Script, "\"");
	const std::string played = inOrder.m_MonkeySeconds > 0? Text("monkey for ", inOrder.m_MonkeySeconds, along) : script;
	const std::string problem = inOrder.m_Script == "-"? PlayTyped(rehearsal) : rehearsal.Play(played, inOrder.m_Script);
	if (rehearsal.m_Actor != nullptr) std::puts(Pilot::Of(rehearsal).GetTally().GetText().c_str());
	if (dull != nullptr) std::puts(dull->GetText().c_str());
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
	MadeContent::WarnIfOld();
	App::FindContent();
	std::string problem;
	try { problem = Play(order); }
	catch (const std::exception &e) { problem = e.what(); }
	std::puts(problem.empty()? "All went well" : problem.c_str());
	return problem.empty()? 0 : 1;
}
