#pragma once
#include "engine/particles/ParticleSystem.h"
#include "game/weapons/shooting/fp_Bullet.h"

/// A projectile that stands for the hit of one tooth of a chainsaw. It causes blood or sparks
class ChainSawBullet : public fp_Bullet
{
public:
	FIELD(Res<Template>, m_BloodParticle);
	FIELD(Res<Template>, m_WallParticle);

private:
	void				OnCreated() override;
	void				HandleHit(const Vec3 &inDirection, const RayHit &inHit) override;

	void				Stain(const Vec3 &inFrom, const Vec3 &inDirection) const;

	Ref<ParticleSystem>	m_BloodSplashParticleSystem, m_WallParticleSystem;
};
