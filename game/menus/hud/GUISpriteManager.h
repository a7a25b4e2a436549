#pragma once
#include "engine/core/Task.h"
#include "engine/sound/AudioSource.h"
#include "game/menus/hud/CornerHitSprites.h"

/// Shows damage on the screen: blood, and marks at the edges. If at least a quarter of the health is lost, the edges also pulse with a heartbeat for some
/// seconds
class GUISpriteManager : public Component
{
public:
	FIELD(Res<AudioClip>, m_HeartBeatS);
	FIELD(Res<AudioClip>, m_HeartBeatD);

	static void			RegisterCornerHitSprite(UISprite &ioSprite, CornerHitSprites::Position inPosition);
	static void			UnregisterAllCornerHitSprites();
	static void			RegisterBloodSprite(UISprite &ioSprite, BloodSprites::Type inType);
	static void			UnregisterAllBloodSprites();
	/// Marks a hit at one edge of the screen. Returns false if the HUD can't show it
	static bool			CreateCornerHit(CornerHitSprites::Position inPosition, float inRelativeHP);
	static bool			CreateBlood(BloodSprites::Type inType, float inScaleMultiplier, float inFadeTime);
	static void			UpdateRelativeHPForCorners(float inRelativeHP);

	STATIC_FIELD(bool, m_IsInitialized);									///< True once the HUD's camera is ready
	STATIC_FIELD(float, m_RequestedAlpha);									///< Strength of the glow at the edges: the less health, the stronger

private:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnLate() override;
	void				OnDisabled() override;
	void				OnDestroyed() override;
	float				ComputeHeartBeat();
	Task				BeatHeart(float inPeriod);

	Ref<AudioSource>	m_AudioSource;
	float				m_SinceBeat = 0;									///< Seconds since the last heartbeat, in the player's time (TimeManager)
};
