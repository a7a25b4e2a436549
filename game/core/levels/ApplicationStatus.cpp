#include "game/core/levels/ApplicationStatus.h"
#include "engine/app/App.h"
#include "engine/core/World.h"
#include "engine/store/Store.h"
#include "game/core/saves/SlotManager.h"

COMPONENT(ApplicationStatus, .m_Operations = { OPERATION(ApplicationStatus, DeleteAllData) });

void ApplicationStatus::CreateIfMissing()
{
	if (World::FindFirst<ApplicationStatus>() == nullptr) World::Create("Application").Add<ApplicationStatus>();
}

void ApplicationStatus::DeleteAllData() { Store::DeleteAll(); }

void ApplicationStatus::OnCreated()
{
	GetObject().SetSurvivesLoads();
	App::OnQuit.Add(this, [] { SlotManager::ForceSave(); });
	App::OnPaused.Add(this, &ApplicationStatus::OnPaused);
}

void ApplicationStatus::OnPaused(bool inIsPaused)
{
	m_Started = !inIsPaused;
	if (inIsPaused) SlotManager::ForceSave();
}
