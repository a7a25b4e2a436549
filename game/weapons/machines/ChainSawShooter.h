#pragma once
#include "engine/picture/Renderer.h"
#include "game/presentation/StateObjects.h"
#include "game/weapons/shooting/ActingShooter.h"

/// Idles in hand, cuts while he holds the button, and never runs dry
class ChainSawShooter : public ActingShooter
{
public:
	CLASS_ENUM(ChainSawStates, Off, Idle, FullSpeed)
	CLASS_ENUM(SoundHitType, None, Wall, Blood)

	FIELD(std::string, m_FireIn, "FireIn");									///< Clips of its model
	FIELD(std::string, m_FireOut, "FireOut");

	bool				Fire(fp_FPSPlayer &inOwner, bool &outNeedReload) override;	///< Always false: its task cuts
	int					Reload(int) override								{ return 0; }
	void				StopAnimations() override;
	void				OnUnwieldStarted() override;
	void				SetChainSpeed(float inSpeed)						{ m_TargetSpeed = inSpeed; }	///< 0 to 1
	void				StopChainInstantly();
	static void			SetLastHitType(SoundHitType inType);				///< What its teeth have touched

	STATIC_FIELD(SoundHitType, m_TargetLastHitType, SoundHitType::None);	///< The kind that shall be heard,
	STATIC_FIELD(SoundHitType, m_ActualLastHitType, SoundHitType::None);	///< and the one that is
	STATIC_FIELD(double, m_NextAllowedSoundTime, 0);

private:
	void				OnEnabled() override;
	void				OnFirstRun() override;
	void				OnDisabled() override;
	Task				Act() override;
	void				FindChain();
	void				GoToState(ChainSawStates inState);
	void				UpdateHitSounds();
	void				UpdateChain();

	StateObjects::AudioStateSet m_Sounds;
	Ref<AnimationState>	m_FireInState, m_FireOutState;
	Ref<Renderer>		m_Chain;
	int					m_ChainPart = 0;									///< Of its renderer's materials
	ChainSawStates		m_ChainSawActualState = ChainSawStates::Off;
	float				m_ActualSpeed = 0, m_TargetSpeed = 0;
};
