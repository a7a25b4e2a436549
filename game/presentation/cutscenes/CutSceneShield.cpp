#include "game/presentation/cutscenes/CameraBehavior.h"
#include "game/weapons/damage/Destruction.h"

/// Put on the player in a level whose cut-scenes can begin in mid-fight. Nothing hurts him while he can't defend himself
class CutSceneShield final : public Component
{
	void OnFrame() override
	{
		const bool isPlaying = CameraBehavior::IsPlaying();
		if (isPlaying == m_IsUp) return;
		m_IsUp = isPlaying;
		GetObject().Need<Destruction>().SetEnabled(!m_IsUp);
	}

	bool				m_IsUp = false;
};
COMPONENT(CutSceneShield);
