#include "game/menus/options/OptionControl.h"
#include "game/core/settings/GameSettings.h"
#include "game/weapons/shooting/AutoShooting.h"

void OptionControl::Save() const
{
	GameSettings::SaveSettings();
	if (IsPauseMenuControl) GameSettings::ReloadConfiguration();
}

void OptionControl::OnAutoHealCheckChanged(bool inState) { Change(GameSettings::Defaults().m_AutoHealing, inState); }

void OptionControl::OnAutoShootCheckChanged(bool inState)
{
	Change(GameSettings::Defaults().m_AutoShoot, inState);
	AutoShooting::Initialize();
}
