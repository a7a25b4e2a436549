#include "engine/app/App.h"
#include "engine/core/SceneObject.h"
#include "engine/store/Store.h"
#include "game/core/SlotManager.h"

/// Lives for the whole run, and saves when it ends
class ApplicationStatus : public Component
{
public:
	void			DeleteAllData()				{ Store::DeleteAll(); }

private:
	void			OnCreated() override
	{
		GetObject().SetSurvivesLoads();
		App::OnQuit.Add(this, [] { SlotManager::ForceSave(); });
	}
};
COMPONENT(ApplicationStatus, .m_Operations = { OPERATION(ApplicationStatus, DeleteAllData) });
