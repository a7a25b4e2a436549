#include "game/core/saves/CloudRestore.h"
#include "engine/core/Log.h"
#include "engine/store/Store.h"
#include "engine/store/WholeFile.h"
#include "game/core/saves/SlotManager.h"
#include "game/services/GoogleCloudPlayerPrefsHelper.h"
#include "game/services/GoogleCloudSave.h"
#include <filesystem>
#include <nlohmann/json.hpp>

using Helper = GoogleCloudPlayerPrefsHelper;

static constexpr int cSlots[] = { 0, 1, 2 };								// What both save slots share, then one for each

/// True when it is whole, or when there is none at all
static bool LoadCopy()
{
	bool isReadable = true, hasValues = false;
	for (int slot : cSlots)
	{
		isReadable &= Helper::LoadFromDisk(slot);
		hasValues |= !Helper::GetDictionary(slot).empty();
	}
	return isReadable && (!hasValues || SlotManager::GetTimeStampFromCloud() != SlotManager::cNever);
}

/// The new game's first save would be merged with what is left of the old one
static void KeepDamagedCopy()
{
	Log::Error("There is no saved progress, and the cloud copy is not whole: a new game begins, and the copy's files are kept as *.damaged");
	for (int slot : cSlots)
		try
		{
			const std::string path = GoogleCloudSave::CloudSaveLoadPath(slot);
			if (std::filesystem::is_regular_file(path)) WholeFile::SetAside(path);
		}
		catch (const std::exception &) { Log::CaughtException("keeping a cloud slot"); }
}

/// Both hold the same texts under the same keys
static bool FillStore()
{
	bool isFilled = false;
	for (int slot : cSlots)
		for (const auto &[key, value] : Helper::GetDictionary(slot).items())
			if (value.is_string() && !Store::Has(key))
			{
				Store::SetText(key, value.get<std::string>());
				isFilled = true;
			}
	return isFilled;
}

void CloudRestore::RestoreLostValues()
{
	const bool hasProgress = Store::Has(SlotManager::KEY_TIMESTAMP);		// Every write of progress leaves it
	const bool isLost = !hasProgress || Store::HasLostValues();
	if (!isLost || !Store::GetProblem().empty()) return;					// What could not be read is not lost
	if (!LoadCopy())
	{
		if (!hasProgress) KeepDamagedCopy();
	}
	else if (FillStore() && Store::Save()) Log::Info("Saved progress was lost and is restored from the cloud copy");
	for (int slot : cSlots)													// As in any other run, the slots hold only what is set from now on
	{
		Helper::SetDictionary(slot, nullptr);
		GoogleCloudSave::SetCloudSaveSlot(slot, { });
	}
}
