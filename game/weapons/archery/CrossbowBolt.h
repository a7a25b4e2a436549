#pragma once
#include "engine/picture/Renderer.h"
#include "game/weapons/damage/AreaExplosion.h"
#include "game/weapons/shooting/StickingMissile.h"

/// A bolt that beeps where it sticks, and explodes a second later
class CrossbowBolt : public StickingMissile, public AreaExplosion
{
public:
	FIELD(Ref<SceneObject>, m_Explosion);									///< An inactive child object. The explosion shows a copy of it
	FIELD(Ref<Renderer>, m_BoltRenderer);
	FIELD(Res<AudioClip>, m_Beeps);

private:
	void				OnLaunched() override;
	Task				EndStuck() override;
	void				Explode();
};
