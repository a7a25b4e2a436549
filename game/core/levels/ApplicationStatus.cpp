#include "engine/app/App.h"
#include "engine/core/SceneObject.h"
#include "engine/store/Store.h"
#include "game/core/saves/SlotManager.h"

/// Lives for the whole run, and saves when it ends. Also when the player leaves: a phone may end the program then without a word
class ApplicationStatus : public Component
{
public:
	void			DeleteAllData()				{ Store::DeleteAll(); }

private:
	void			OnCreated() override
	{
		GetObject().SetSurvivesLoads();
		App::OnQuit.Add(this, [] { SlotManager::ForceSave(); });
		App::OnPaused.Add(this, [](bool inIsPaused) { if (inIsPaused) SlotManager::ForceSave(); });
	}
};
COMPONENT(ApplicationStatus, .m_Operations = { OPERATION(ApplicationStatus, DeleteAllData) });
