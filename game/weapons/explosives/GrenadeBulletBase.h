#pragma once
#include "engine/picture/Renderer.h"
#include "game/weapons/damage/AreaExplosion.h"
#include "game/weapons/shooting/fp_Bullet.h"

/// Flies and bounces as a body, until something sets it off or its fuse has burnt down
class GrenadeBulletBase : public fp_Bullet, public AreaExplosion
{
public:
	FIELD(Ref<SceneObject>, m_Explosion);									///< Carried along, switched off
	FIELD(Ref<Renderer>, m_Renderer);
	FIELD(Destruction::DamageType, m_DamageType, Destruction::DamageType::Explosion);
	FIELD(float, m_AutoExplode, 2);											///< Seconds until the fuse has burnt down
	FIELD(float, m_ThrowSpeed, 10);											///< Metres a second
	FIELD(float, m_Radius, 4);												///< Metres that the blast reaches

	void				Explode();

protected:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnTouched(const Contact &inContact) override		{ OnTouching(inContact); }
	void				OnTouching(const Contact &inContact) override;
	Task				HandleBulletMovement(float inSpeed, float inRange) override;	///< Only the fuse: its body moves by itself
	virtual bool		DoCollisionCheck(const SceneObject &)				{ return true; }	///< Whether touching that sets it off

private:
	double				m_ExplodeMinTime = 0;								///< Before that, touching something does nothing
};

class FragGrenadeBullet : public GrenadeBulletBase { };

/// Only enemies set it off
class ElectricGrenadeBullet : public GrenadeBulletBase
{
public:
	FIELD(Res<AudioClip>, m_Beeps);

private:
	void				OnEnabled() override;
	Task				Beep();
	bool				DoCollisionCheck(const SceneObject &inTouched) override;
};
