#pragma once
#include "engine/sound/AudioClip.h"
#include "game/core/time/TimeBaseProfile.h"
#include "game/core/time/TimedObject.h"
#include "game/player/controls/ControllerManager.h"
#include "game/presentation/RenderToTextureBulletTime.h"
#include "game/weapons/inventory/AbilityDefs.h"

/// Slow motion while it is active, with its sounds and its growing effect on the screen
class BulletTimeProfile : public TimeBaseProfile
{
public:
						BulletTimeProfile()									{ m_Priority = 200; }

	Event<void ()>		OnTransitionInFinished, OnTransitionOutFinished;	///< Not raised when another transition has replaced this one
	Res<AudioClip>		BulletTimeAudioStart, BulletTimeAudioEnd;
	Res<Material>		PostPorcessMaterial;

private:
	Task				TransitTo() override;
	Task				TransitBack() override;
	void				Show(float inWeight);								///< Strength of the effect, 0 to 1
};

/// The player's special ability: it slows the world more than the player. Then it has to recharge
class BulletTime : public Component
{
public:
	FIELD(float, m_WorldTimeShift, 0.4f);
	FIELD(float, m_PlayerTimeShift, 0.8f);
	FIELD(bool, m_UseSoundLengthForTimeShiftDuration);
	FIELD(Res<AudioClip>, m_BulletTimeStart);
	FIELD(Res<AudioClip>, m_BulletTimeEnd);
	FIELD(float, m_StartDuration, 1);										///< Real seconds
	FIELD(float, m_StopDuration, 2);
	FIELD(Ref<RenderToTextureBulletTime>, m_RenderToTexture);
	FIELD(Ref<BulletTimeProfile>, m_BulletTimeProfile);

	static inline Event<void ()> OnAbilityUsed, OnAbilityFinished;
	static inline Event<void (bool inIsEnabled)> OnAbilityEnabled;

	static bool			IsEnabled();										///< True when the player may use it
	static void			SetIsEnabled(bool inIsEnabled);
	static TimedObject	AvailableIn();
	static float		GetStartDuration();									///< Returns -1 when there is no ability
	static bool			IsRunning();
	static bool			IsForced();											///< True while it runs without a request of the player
	/// Starts it whether or not it has recharged. 0 stands for the usual values
	static void			ForceStart(float inDuration, float inWorldShift, float inPlayerShift);
	static void			ForceStop();

	STATIC_FIELD(Ref<BulletTime>, m_THIS);

private:
	void				OnEnabled() override;
	void				OnFirstRun() override;
	void				OnDisabled() override;
	void				OnButton(const ControllerManager::ButtonStateInfo &inState);
	void				Start(float inDuration, float inWorldShift, float inPlayerShift);
	Task				Run(float inDuration, float inWorldShift, float inPlayerShift, AbilityDefs::SpecialAbility inAbility);
	Task				EndOfTransition(Event<void ()> *ioFinished);
	void				OnTransitionFinished()								{ m_TransitionFinished = true; }

	bool				m_IsBulletTimeRunning = false;
	bool				m_IsForced = false;
	bool				m_IsEnabled = true;
	TimedObject			m_AvailableIn = TimedObjectPlayer();
	bool				m_TransitionFinished = false;
	int					m_TaskID = 0;						///< Changing this number ends the slow motion. The task goes on, since time has to return gradually
};
