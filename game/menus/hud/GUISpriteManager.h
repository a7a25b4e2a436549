#pragma once
#include "engine/core/Task.h"
#include "engine/sound/AudioSource.h"
#include "game/menus/hud/CornerHitSprites.h"

/// What damage does to the screen: blood, marks at its edges, and a heartbeat when little health is left
class GUISpriteManager : public Component
{
public:
	FIELD(Res<AudioClip>, m_HeartBeatS);
	FIELD(Res<AudioClip>, m_HeartBeatD);

	static void			RegisterCornerHitSprite(UISprite &ioSprite, CornerHitSprites::Position inPosition);
	static void			UnregisterAllCornerHitSprites();
	static void			RegisterBloodSprite(UISprite &ioSprite, BloodSprites::Type inType);
	static void			UnregisterAllBloodSprites();
	static bool			CreateCornerHit(CornerHitSprites::Position inPosition, float inRelativeHP);	///< False when nothing shows
	static bool			CreateBlood(BloodSprites::Type inType, float inScaleMultiplier, float inFadeTime);
	static void			UpdateRelativeHPForCorners(float inRelativeHP);

	STATIC_FIELD(bool, m_IsInitialized);									///< The HUD's camera is there
	STATIC_FIELD(float, m_RequestedAlpha);									///< How much the marks at the edges glow: more with less health

private:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnLate() override;
	void				OnDisabled() override;
	void				OnDestroyed() override;
	float				ComputeHeartBeat();
	Task				BeatHeart(float inPeriod);

	Ref<AudioSource>	m_AudioSource;
	float				m_SinceBeat = 0;									///< Seconds of the player's time
};
