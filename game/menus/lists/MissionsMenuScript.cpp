#include "game/core/levels/LevelLoader.h"
#include "game/menus/lists/MissionList.h"

namespace
{
	/// The missions of the story; those that are finished can be played again
	class MissionsMenuScript : public MissionList
	{
		std::span<const Mission> GetMissions() const override				{ return Mission::GetStory(); }
		bool			LooksLocked(Levels inLevel) const override			{ return !IsFinished(inLevel); }
		void			StartMission() override;
	};
}
COMPONENT(MissionsMenuScript);

void MissionsMenuScript::StartMission()
{
	if (MissionID == Levels::Awakening00) LevelLoader::Warp(MissionID);		// The first mission starts without a visit to the armory
	else MissionList::StartMission();
}
