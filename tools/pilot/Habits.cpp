#include "tools/pilot/Habits.h"
#include "game/core/saves/SlotManager.h"
#include "game/core/settings/GameSettings.h"
#include "game/player/AutoRegeneration.h"
#include "game/presentation/visibility/LODDefs.h"
#include "game/weapons/shooting/AutoShooting.h"

bool Habits::SetOption(EHabit inHabit)
{
	static constexpr int32_t cLow = int32_t(LODDefs::LOD::Low);
	GameSettings::Settings::Defaults &options = GameSettings::Defaults();
	GameSettings::Settings::Quality &quality = GameSettings::Quality();
	switch (inHabit)
	{
	case EHabit::AutoShoot:		options.m_AutoShoot = true; break;
	case EHabit::GreenBlood:	options.m_GreenBlood = true; break;
	case EHabit::NoSubtitles:	options.m_ShowSubtitles = false; break;
	case EHabit::LowDetail:		quality.m_VisualLOD = quality.m_EffectLOD = quality.m_ShaderLOD = cLow; break;
	case EHabit::AutoHeal:		AutoRegeneration::SetIsEnabled(true); break;
	default:					return false;
	}
	SlotManager::SaveLocal(GameSettings::KEY_DEFAULTSSETTINGS, options);	// The options are saved here, since nothing else saves them without a scene
	SlotManager::SaveLocal(GameSettings::KEY_QUALITYSETTINGS, quality);
	GameSettings::ReloadConfiguration();
	AutoShooting::Initialize();
	return true;
}
