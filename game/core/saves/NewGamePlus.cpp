#include "game/core/saves/NewGamePlus.h"
#include "engine/core/Text.h"
#include "game/core/saves/DatabaseWrapper.h"
#include "game/core/saves/PlayerPrefsDefs.h"
#include "game/core/saves/SlotManager.h"

int32_t NewGamePlus::Count()							{ return SlotManager::GetIntFromCloud(PlayerPrefsDefs::KEY_NEWGAME_PLUS_COUNTER, 0); }
void NewGamePlus::SetCount(int32_t inCount)				{ SlotManager::SetIntToCloud(PlayerPrefsDefs::KEY_NEWGAME_PLUS_COUNTER, inCount); }
bool NewGamePlus::IsAvailable()							{ return SlotManager::GetIntFromCloud(PlayerPrefsDefs::KEY_NEWGAME_PLUS_AVAILABLE, 0) > 0; }
void NewGamePlus::SetAvailable(bool inIsAvailable)		{ SlotManager::SetIntToCloud(PlayerPrefsDefs::KEY_NEWGAME_PLUS_AVAILABLE, inIsAvailable); }

void NewGamePlus::CreateNewGamePlus()
{
	SetCount(Count() + 1);
	SetAvailable(false);
	DatabaseWrapper::ClearFinishedStatusForAllLevels();
}

void NewGamePlus::ResetNewGamePlus()
{
	SetCount(0);
	SetAvailable(false);
}

std::string NewGamePlus::GetDescription()
{
	const int32_t count = Count();
	return count == 0? "" : count == 1? "NG+" : Text("NG+(", count, ")");
}
