#pragma once
#include "engine/picture/Material.h"
#include "game/presentation/StateObjects.h"
#include "game/weapons/ActingShooter.h"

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
	static void			SetLastHitType(SoundHitType inType);				///< What its teeth have touched

private:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnDisabled() override;
	Task				Act() override;

	StateObjects::AudioStateSet m_Sounds;
	Ref<AnimationState>	m_FireInState, m_FireOutState;
	ChainSawStates		m_ChainSawActualState = ChainSawStates::Off;
	float				m_ActualSpeed = 0, m_TargetSpeed = 0;
};
