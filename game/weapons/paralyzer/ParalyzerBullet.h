#pragma once
#include "game/weapons/effects/ElectricEffect.h"
#include "game/weapons/shooting/fp_Bullet.h"

/// The paralyzer's charge. It crackles on whom it strikes and may jump on to others
class ParalyzerBullet : public fp_Bullet
{
public:
	using Clips = std::vector<Res<AudioClip>>;
	FIELD(ElectricArc::RendererInfo, m_RenderInfo);
	FIELD(ElectricArc::ArcParameters, m_AcrParameters);
	FIELD(Clips, m_HitSounds);

	static bool			CanCrackle(const SceneObject &inStruck);			///< Walls and floors would do so around their middle, wherever that is
	static ElectricEffectArea &CreateElectricEffect(const ElectricArc::RendererInfo &inRenderInfo, const ElectricArc::ArcParameters &inArcParameters, const Clips &inHitSounds, SceneObject &ioTarget);	///< With one of the sounds
	static void			CreateJumper(const ElectricArc::RendererInfo &inRenderInfo, const ElectricArc::ArcParameters &inArcParameters, const Clips &inHitSounds, SceneObject &ioTarget, float inProbability, int inJumpCount, float inDamage);

private:
	void				HandleHit(const Vec3 &inDirection, const RayHit &inHit) override;
};

/// Carries the charge from whom it sits on to the next one nearby, once
class ElectricJumper : public Component
{
public:
	FIELD(float, m_NextJumpProbability);
	FIELD(int, m_JumpCount);
	FIELD(float, m_JumpRange, 3);
	FIELD(Vec2, m_DelayBeforeJump, 0.5f, 1.5f);
	FIELD(float, m_Damage, 1000);
	FIELD(ElectricArc::RendererInfo, m_RenderInfo);
	FIELD(ElectricArc::ArcParameters, m_AcrParameters);
	FIELD(ParalyzerBullet::Clips, m_HitSounds);

private:
	void				OnFirstRun() override;
	void				OnDisabled() override;								///< Its way has ended with whom it sits on
	Task				Jump();
	SceneObject *		FindNext() const;
};
