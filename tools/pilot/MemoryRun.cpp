#include "tools/pilot/MemoryRun.h"
#include "engine/core/Heap.h"
#include "engine/core/Random.h"
#include "engine/harness/Memory.h"
#include "engine/picture/Picture.h"
#include "engine/sound/Sound.h"
#include "game/core/levels/ApplicationStatus.h"
#include "game/core/saves/SlotManager.h"

static constexpr int cFramesPerPicture = 250;
static constexpr double cMostGrowth = 1.1;

/// What the allocator keeps for later would hide a leak, or look like one
static double MeasureMemory()
{
	Heap::Trim();
	return Memory::GetResident();
}

std::string PlayAndWatchMemory(const std::string &inScene, Rehearsal::Settings inSettings, const std::string &inScript, const std::string &inName, int inTimes)
{
	inSettings.m_IsShown = true;
	inSettings.m_Prints = false;
	inSettings.m_AfterFrame = [frame = 0](double) mutable { Picture::SetSkipsFrames(++frame % cFramesPerPicture != 0); };
	Rehearsal rehearsal(inScene, inSettings);
	setenv("ALSOFT_DRIVERS", "null", 0);									// Sounds are decoded and mixed, but not heard
	Sound::Open();

	std::string problem;
	double first = 0;
	for (int time = 1; time <= inTimes && problem.empty(); ++time)
	{
		if (time > 1)
		{
			World::FindFirst<ApplicationStatus>()->DeleteAllData();
			SlotManager::ForceSave();										// Or the start would restore it all from the cloud copy
			Random::Seed(inSettings.m_Seed);
			rehearsal.LoadAgain();
			rehearsal.SkipOldLog();
		}
		Memory::ResetPeak();
		problem = rehearsal.Play(inScript, inName);
		const double peak = Memory::GetPeak(), now = MeasureMemory();
		if (time == 1) first = now;
		std::printf("Time %d: %.0f MB at its end, %.0f MB at most\n", time, now, peak);
		std::fflush(stdout);
		if (now > cMostGrowth * first) problem += Text("the memory has grown from ", int(first), " to ", int(now), " MB");
	}
	Sound::Close();
	return problem;
}
