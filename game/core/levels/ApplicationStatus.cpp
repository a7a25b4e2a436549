#include "game/core/levels/ApplicationStatus.h"
#include "engine/app/App.h"
#include "engine/core/World.h"
#include "engine/store/Store.h"
#include "game/core/saves/CloudRestore.h"
#include "game/core/saves/SaveWarning.h"
#include "game/core/saves/SlotManager.h"
#include "game/menus/framework/QuitQuestion.h"
#include "game/services/GoogleCloudPlayerPrefsHelper.h"
#include "game/services/GoogleCloudSave.h"

// Created before all other components of its scene, since it restores the preference store before any of them reads a value
COMPONENT(ApplicationStatus, .m_Priority = -2000, .m_Operations = { OPERATION(ApplicationStatus, DeleteAllData) });

void ApplicationStatus::CreateIfMissing()
{
	if (World::FindFirst<ApplicationStatus>() == nullptr) World::Create("Application").Add<ApplicationStatus>();
}

void ApplicationStatus::DeleteAllData()
{
	Store::DeleteAll();
	// Deletes the cloud copy. Otherwise the next start of the game would restore all progress from it
	for (int slot = 0; slot < GoogleCloudSave::cNumSlots; ++slot) GoogleCloudPlayerPrefsHelper::DeleteAll(slot);
}

void ApplicationStatus::OnCreated()
{
	GetObject().SetSurvivesLoads();
	GetObject().Add<SaveWarning>();
	GetObject().Add<QuitQuestion>();
	CloudRestore::Reconcile();
	App::OnPaused.Add(this, &ApplicationStatus::OnPaused);
	App::OnWaiting.Add(this, &SaveKeeper::PassTime);
}

void ApplicationStatus::OnPaused(bool inIsPaused)
{
	m_Started = !inIsPaused;
	if (inIsPaused) SlotManager::SaveAtOnce(Store::cPatience);
}
