#include "game/weapons/explosives/ExplosiveSlot.h"
#include "engine/core/Log.h"
#include "game/core/saves/SlotManager.h"

bool ExplosiveSlot::IsEnabled() { return m_IsEnabled = SlotManager::GetIntFromCloud(KEY_EXPLOSIVESLOT, 0) > 0; }

void ExplosiveSlot::SetIsEnabled(bool inIsEnabled)
{
	m_IsEnabled = inIsEnabled;
	try
	{
		SlotManager::SetIntToCloud(KEY_EXPLOSIVESLOT, inIsEnabled);
		SlotManager::ForceSave();
	}
	catch (...) { Log::CaughtException("saving the explosive slot"); }
}

static const bool sAreKeysRegistered = SlotManager::RegisterCloudKeys({ ExplosiveSlot::KEY_EXPLOSIVESLOT });
