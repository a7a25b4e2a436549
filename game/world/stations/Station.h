#pragma once
#include "engine/particles/ParticleSystem.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/sound/AudioClip.h"
#include "game/world/devices/Tint.h"

/// A zone that acts on a player who enters it. Its colour shows whether it is ready
class Station : public Component
{
public:
	FIELD(Ref<Renderer>, m_FXRenderer);
	FIELD(Ref<ParticleSystem>, m_Particles);
	FIELD(Res<AudioClip>, m_StartSound);
	FIELD(Res<AudioClip>, m_EndSound);
	FIELD(Color, m_ReadyColor);
	FIELD(Color, m_OfflineColor, 1, 0, 0, 1);

protected:
	void				OnCreated() override;
	void				SetFXMaterialColor(const Color &inColor);
	void				PlaySound(const Res<AudioClip> &inClip) const;
	static bool			IsLivingPlayer(const Contact &inContact);

private:
	Tween				m_Tweener;
};
