#include "game/services/GoogleGamesBinding.h"
#include "engine/app/App.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "game/services/GoogleCloudPlayerPrefsHelper.h"
#include "game/services/GoogleCloudSave.h"
#include "game/services/GoogleGamesManager.h"
#include <filesystem>
#include <optional>

static std::optional<std::string> m_CloudSaveFilePath;						///< Asked for once
static const bool sIsAdded = AddFacility(EMoment::Restart, []() { m_CloudSaveFilePath.reset(); });

void GoogleGamesBinding::SetCloudSaveFileDirectory(const std::string &inFolder)
{
	std::error_code ignored;													// Writing tells what is wrong
	if (!inFolder.empty()) std::filesystem::create_directories(inFolder, ignored);
	m_CloudSaveFilePath = inFolder;
}

const std::string &GoogleGamesBinding::GetCloudSaveFilePath()
{
	if (!m_CloudSaveFilePath) SetCloudSaveFileDirectory(App::GetDataFolder() + "Cloud");
	return *m_CloudSaveFilePath;
}

static bool CheckSlot(int inSaveSlot)
{
	const bool isValid = GoogleCloudSave::SlotIndexIsValid(inSaveSlot);
	if (!isValid) Log::Error("Save slot index of [", inSaveSlot, "] is invalid!");
	return isValid;
}

void GoogleGamesBinding::DoLoadFromCloud(int inSaveSlot)
{
	if (!CheckSlot(inSaveSlot)) return;
	std::string bytes = GoogleCloudSave::LoadCloudSaveSlotFromDisk(inSaveSlot);
	std::error_code none;
	if (const auto size = std::filesystem::file_size(GoogleCloudSave::CloudSaveLoadPath(inSaveSlot), none); !none && size != bytes.size()) return;	// Logged already
	GoogleCloudSave::SetCloudSaveSlot(inSaveSlot, std::move(bytes));
	GoogleCloudPlayerPrefsHelper::ReloadDictionary(inSaveSlot);
	GoogleGamesManager::OnCloudLoadSucceeded.Raise(0, inSaveSlot);
}

bool GoogleGamesBinding::DoSaveToCloud(int inSaveSlot, const std::string &inBytes) { return CheckSlot(inSaveSlot) && GoogleCloudSave::SaveCloudSaveSlotToDisk(inSaveSlot, inBytes); }
