#include "game/core/levels/LevelLoader.h"
#include "game/core/saves/NewGamePlus.h"
#include "game/core/saves/SlotManager.h"
#include "game/menus/front/SkipInput.h"

namespace
{
	/// The screen after the boss's mission. It makes New Game Plus available, and leads to the credits
	class Congratulations : public Component
	{
		void			OnFirstRun() override								{ StartTask(this, Play()); }
		Task			Play();

		SkipInput		m_Skip;
	};
}
COMPONENT(Congratulations);

Task Congratulations::Play()
{
	static constexpr double cSeconds = 20;
	// New Game Plus is unlocked first, so that players who close the game on this screen have it, too
	NewGamePlus::SetAvailable(true);
	SlotManager::ForceSave();

	const double end = Clock::Now() + cSeconds;
	// While the game still changes to this screen, quick presses of the summary's button don't skip it
	const auto isSkipped = [this]() { return !LevelLoader::IsWarping() && m_Skip.InputEvent(); };
	while (Clock::Now() < end && !isSkipped()) co_await NextFrame();
	LevelLoader::LeaveMenu(*this, LevelLoader::Levels::Credits);
}
