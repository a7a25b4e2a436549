#include "game/world/devices/InteractiveAugmentationStation.h"
#include "engine/core/World.h"
#include "game/core/saves/SlotManager.h"

COMPONENT(InteractiveAugmentationStation);

static std::vector<std::string> GetKeys(bool inWithError)
{
	std::vector<std::string> keys;
	for (const EnumNames::Row &row : NamesOf(InteractiveAugmentationStation::AugmentationChamberID()).m_Rows)
		if (row.m_Value != 0 || inWithError) keys.push_back("KEY_AUGMENTATION_" + row.m_Name);
	return keys;
}

std::vector<std::string> InteractiveAugmentationStation::GetAllPossibleKeys() { return GetKeys(false); }

void InteractiveAugmentationStation::ResetAllStations() { for (const std::string &key : GetKeys(true)) SlotManager::DeleteKeyFromCloud(key); }
