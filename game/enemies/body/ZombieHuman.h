#pragma once
#include "engine/core/Template.h"
#include "game/enemies/body/Human.h"
#include "game/presentation/audio/AudioManager.h"
#include "game/weapons/effects/SoundParticleTable.h"

class OneShotParticle;

/// The body of every zombie: what makes it hurt others, bleed, groan, and count in the mission's statistics
class ZombieHuman : public Human
{
public:
	FIELD(AudioManager::EnemyType, m_EnemyType);
	FIELD(AudioManager::SpecialEnemyHolder, m_CustonSounds);				///< The voice of its type. Only a BigBadGuy makes it known
	FIELD(bool, m_HasOwnVoice);												///< It speaks with m_CustonSounds, whatever voice its type has
	FIELD(float, m_AttackSoundProbability, 0.5f);
	FIELD(float, m_WalkingSoundProbability, 0.5f);
	FIELD(std::vector<Res<AudioClip>>, m_ScreamSounds);						///< One is picked for each scream
	FIELD(std::vector<Res<AudioClip>>, m_IdleSounds);						///< Heard now and then while it stands, so that it is heard before it is seen
	FIELD(Res<Template>, m_BrutalDeathParticle);							///< Takes the place of a body that an explosion tears apart
	FIELD(float, m_BrutalDeathDamage, 1500);								///< That takes more than this in one frame
	FIELD(float, m_JumpDamagePerSpeed, 30);									///< A jump that lands deals this for each metre a second
	FIELD(std::string, m_SpasmAnimation, "sp_spasm-normal_a");
	FIELD(float, m_StunTime);												///< Seconds in which lightning holds it; an explosion does for half of that

	FIELD(bool, m_HeadIsDestroyed);
	FIELD(DamageType, m_LastDamageType, DamageType::Script);

	/// The sound of a blow on the player, at the pace of his own time
	static void			PlayMeleeImpact(SoundParticleTable::SoundID inStruck, const Vec3 &inPosition);

protected:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnLate() override;
	bool				CanApplyImpulse() const override					{ return m_EnemyType != AudioManager::EnemyType::Ruzudo; }
	bool				OnHeadDestruction(Destruction &inDestruction, float inDamage, DamageType inDamageType) override;

	virtual bool		OnDamageReceived(const Destruction::Damage &inDamage);	///< On any part
	virtual Task		HandleAttackHit(HumanDefs::Hits inAttackAfter, int inAttackID);
	virtual void		HandleOnDeath();
	virtual void		HandleJumping(const HumanDefs::JumpStateInfo &inJumpState);

private:
	// ---- Hurting
	void				HandleAttackStart(HumanDefs::Hits inAttackAfter);
	bool				Strike(float inDamage);								///< False when it misses
	Task				WatchJumpCollision(const HumanDefs::JumpStateInfo *inJump);
	void				LandOn(SceneObject &ioTarget, float inSpeed);

	// ---- Being hurt
	void				KillWithoutSource(float inDamage, DamageType inType);
	void				ReactToMelee();
	void				ReactToShock(const Destruction::Damage &inDamage);
	Task				Reel(Vec3 inAway, float inDamage);
	Task				Spasm();
	void				BurstApart();
	void				SplashScreen() const;
	Task				WatchFallThrough();
	Task				CountKill();

	Res<AudioClip>		PlayAnyOf(const AudioManager::Clips &inClips) const;	///< None of an empty list
	void				HandleWalking(float inSpeed);
	void				HandleScreaming();
	Task				Breathe();

	Ref<SceneObject>	m_BrutalDeathInstance;
	Ref<OneShotParticle> m_HeadExplosion;
	double				m_NextWalkingSound = 0;
	int					m_AttackID = 0;										///< Only the newest attack may still strike
	TaskID				m_FallWatch, m_Breathing;

	float				m_DamageReceived = 0;								///< Since the last late step
	float				m_DamageReceivedMul = 1;							///< Enlarges this frame's blood stain
	Ref<SceneObject>	m_DamageReceivedFrom;
	RayHit				m_DecalHitInfo;
	Vec3				m_DamageDirection;									///< Zero when there is no surface behind the last hit

	double				m_EndChainSawDamageTime = 0;						///< The spasm goes on until then, or until the next
	double				m_StunnedUntil = 0;
	bool				m_CanSpasm = false;
	bool				m_HasSpasmAnimation = false;
};

/// A zombie with a voice of its own, m_CustonSounds
class BigBadGuy : public ZombieHuman
{
protected:
	void				OnFirstRun() override;
};
