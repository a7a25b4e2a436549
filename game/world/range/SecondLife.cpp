#include "engine/core/Task.h"
#include "game/player/PlayerIncomingDamage.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include "game/player/PlayerStatus.h"

/// Revives the player by itself, where there is no menu that offers it
class SecondLife : public Component
{
	FIELD(float, m_After, 5);												///< Seconds

	void			OnEnabled() override									{ PlayerStatus::OnDeath.Add(this, [this]() { StartTask(this, Revive()); }, ELasts::WhileEnabled); }
	Task			Revive();
};
COMPONENT(SecondLife);

Task SecondLife::Revive()
{
	co_await Seconds(m_After);
	if (PlayerStatus::m_IsDeath && PlayerStatus::m_Player) PlayerStatus::m_Player->GetObject().Need<PlayerIncomingDamage>().Revive();
}
