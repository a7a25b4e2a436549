#include "game/progression/summary/AchievementPanelMenuScript.h"
#include "engine/sound/AudioSource.h"
#include "engine/widgets/UILabel.h"
#include "engine/widgets/UITween.h"
#include "game/core/time/TimeManager.h"
#include "game/menus/framework/MenuConfig.h"
#include "game/menus/framework/NamedParts.h"

COMPONENT(AchievementPanelMenuScript);

static constexpr float cFirstDelay = 2, cShownTime = 3.5f, cTurnTime = 0.5f;

void AchievementPanelMenuScript::PresentAchievements(const std::vector<AchievementDefs::ID> &inAchievements)
{
	if (inAchievements.empty()) return;
	GetObject().SetActive(true);
	StartTask(this, Announce(inAchievements));
}

Task AchievementPanelMenuScript::Announce(std::vector<AchievementDefs::ID> inAchievements)
{
	co_await TimeManager::WaitForSecondsWorldCompensated(cFirstDelay);
	for (const AchievementDefs::ID id : inAchievements)
	{
		LoadAchievement(id);
		co_await TimeManager::WaitForSecondsWorldCompensated(cShownTime);
		UnloadAchievement();
		co_await TimeManager::WaitForSecondsWorldCompensated(cTurnTime);
	}
}

void AchievementPanelMenuScript::LoadAchievement(AchievementDefs::ID inID)
{
	const MenuConfig::AchievementInfo info = MenuConfig::GetAchievementInfoFromID(inID);
	NeedPart<UILabel>(GetObject(), "./Name").m_Text = info.m_Name;
	NeedPart<UILabel>(GetObject(), "./Value").m_Text = Text(info.m_Points);
	UITween::Turn(GetObject(), cTurnTime, { 0, 0, 0 });
	GetObject().Need<AudioSource>().Play();
}

void AchievementPanelMenuScript::UnloadAchievement() { UITween::Turn(GetObject(), cTurnTime, { -90, 0, 0 }); }
