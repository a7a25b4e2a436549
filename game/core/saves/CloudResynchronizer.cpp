#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "game/core/levels/LevelLoader.h"
#include "game/core/saves/SlotManager.h"
#include "game/presentation/CameraProfileBase.h"
#include "game/services/GoogleGamesBinding.h"
#include "game/services/GoogleGamesManager.h"
#include <set>

/// Copies a newer cloud copy into the preference store, once all of it has arrived. Then the player chooses a save slot again, since both slots may have
/// changed
class CloudResynchronizer : public Component
{
	FIELD(Ref<CameraProfileBase>, m_Fade);
	FIELD(float, m_MaxWait, 20);										///< Seconds. If not all slots have arrived by then, this device keeps its own progress

	void				OnFirstRun() override								{ StartTask(this, Resynchronize()); }
	Task				Resynchronize();
	Task				FetchSlots();

	/// The cloud slots that haven't answered. Slot 0 holds what both save slots share, and the next ones hold one save slot each
	std::set<int>		m_Unanswered{ 0, 1, 2 };
	bool				m_HasFailed = false;
};
COMPONENT(CloudResynchronizer);

Task CloudResynchronizer::FetchSlots()
{
	GoogleGamesManager::OnCloudLoadSucceeded.Add(this, [this](int, int inSlot) { m_Unanswered.erase(inSlot); });
	GoogleGamesManager::OnCloudLoadFailed.Add(this, [this](int, int inSlot)
	{
		m_Unanswered.erase(inSlot);
		m_HasFailed = true;
	});
	// Loops over a copy of the set, since an answer may arrive during the call and change the set
	for (const int slot : std::set(m_Unanswered)) GoogleGamesBinding::DoLoadFromCloud(slot);

	// Waits even after a failure: if an answer came in the next scene, CloudWatcher would open this scene again
	const double end = Clock::Now() + m_MaxWait;
	while (!m_Unanswered.empty() && Clock::Now() < end) co_await NextFrame();
}

Task CloudResynchronizer::Resynchronize()
{
	if (m_Fade) m_Fade->ActivateProfile();
	co_await FetchSlots();
	if (m_Unanswered.empty() && !m_HasFailed)
	{
		SlotManager::HandleCloudSynchronization();
		SlotManager::ForceSave();
	}
	else Log::Warning("The cloud copy is newer, but it has not arrived whole: nothing is copied");

	LevelLoader::LeaveMenu(*this, LevelLoader::Levels::SlotSelection);
}
