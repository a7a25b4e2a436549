#include "tools/pilot/Interruptions.h"
#include "game/menus/hud/MessageManager.h"
#include "game/player/controls/ControllerManager.h"
#include "game/weapons/damage/BattleManager.h"

static double GetTimesPerSecond()
{
	if (!ControllerManager::MovingEnabled()) return 0.25;
	const bool isSpeaking = MessageManager::m_THIS && MessageManager::m_THIS->m_SpeechLabel->IsEnabled();
	if (isSpeaking) return 0.15;
	return BattleManager::IsBattleRunning()? 0.07 : 0.02;
}

bool Interruptions::IsDue(double inFrameTime)
{
	static constexpr double cLeastPlay = 3;									// Least number of seconds between two interruptions
	if (Roll() >= GetTimesPerSecond() * inFrameTime) return false;
	return m_Patience.RestartIfDue(cLeastPlay);
}
