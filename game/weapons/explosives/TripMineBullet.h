#pragma once
#include "engine/particles/LineRenderer.h"
#include "engine/picture/Renderer.h"
#include "game/weapons/damage/AreaExplosion.h"
#include "game/weapons/shooting/fp_Bullet.h"

/// Stays where it was put. Soon a beam leads out of the wall: who crosses it, or hits the mine, sets it off
class TripMineBullet : public fp_Bullet, public AreaExplosion
{
public:
	FIELD(float, m_Radius, 4);												///< Metres that the blast reaches
	FIELD(Ref<SceneObject>, m_Explosion);									///< Carried along, switched off
	FIELD(Ref<Renderer>, m_Renderer);
	FIELD(Ref<LineRenderer>, m_LaserRenderer);								///< In the mine's space, from 0 0 0. Its object is switched on and off with it

	void				Explode();
	void				StickTo(SceneObject &inWall);						///< It moves with the wall, which may be a lift's

private:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnLate() override;
	void				OnDisabled() override;
	Task				HandleBulletMovement(float inSpeed, float inRange) override;	///< It never moves: this arms it, and watches the beam
	bool				LooksAlongBeam(float inLength, uint32_t inLayers, RayHit &outHit) const;
	void				ShowBeam(bool inIsShown);
	bool				OnDestruction(Destruction &inSender, float inDamage, Destruction::DamageType inType);
	void				DamageTripMinesAround(float inRadius);

	STATIC_FIELD(std::vector<Ref<TripMineBullet>>, m_AllTripMines);			///< In play
	Ref<Destruction>	m_Destruction;
	Ref<SceneObject>	m_Wall;
	Pose				m_PoseOnWall;
	float				m_LaserLength = -1;
};
