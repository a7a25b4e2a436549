#include "game/core/saves/DataManager.h"
#include "game/core/saves/NewGamePlus.h"
#include "game/menus/lists/MissionList.h"

namespace
{
	/// The survival arenas, each with its best score
	class SurvivalMenuScript : public MissionList
	{
		bool			LooksLocked(Levels inLevel) const override			{ return !NewGamePlus::IsNewGamePlus() && MissionList::LooksLocked(inLevel); }
		void			StartMission() override;
	};
}
COMPONENT(SurvivalMenuScript);

void SurvivalMenuScript::StartMission()
{
	DataManager::m_ActionMenuID = MenuID::MAIN_MENU;
	MissionList::StartMission();
}
