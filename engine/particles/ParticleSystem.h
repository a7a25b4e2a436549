#pragma once
#include "engine/core/SceneObject.h"
#include "engine/picture/Material.h"

/// Many small pictures: smoke, sparks, blood. It runs in game time times m_Speed, with or without a display
class ParticleSystem final : public Component
{
public:
	FIELD(Res<Material>, m_Material);
	FIELD(float, m_Duration, 5);											///< Of one round of emitting
	FIELD(bool, m_IsLooped, true);
	FIELD(bool, m_PlaysWhenEnabled, true);
	FIELD(bool, m_IsInWorld, true);											///< Living ones stay behind when the object moves
	FIELD(float, m_Speed, 1);
	FIELD(float, m_Rate, 10);												///< Particles a second
	FIELD(int, m_Burst, 0);													///< At once at the start of each round
	FIELD(int, m_MaxParticles, 200);
	FIELD(Vec2, m_Life, 1, 1);												///< From, to
	FIELD(Vec2, m_StartSpeed, 1, 1);
	FIELD(Vec2, m_Size, 0.1f, 0.1f);
	FIELD(float, m_EndSize, 1);												///< Times the size at birth
	FIELD(float, m_ConeAngle, 25);											///< Around the object's forward axis; 180 for a ball
	FIELD(Vec3, m_Box);														///< They begin anywhere in it
	FIELD(float, m_Gravity, 0);												///< Times the world's
	FIELD(float, m_Drag, 0);
	FIELD(float, m_Spin, 0);												///< Degrees a second, either way
	FIELD(Color, m_StartColor);
	FIELD(Color, m_EndColor, 1, 1, 1, 0);
	FIELD(float, m_Stretch, 0);												///< Length along the flight, in seconds of it
	FIELD(int, m_Columns, 1);												///< Pictures side by side in the material's texture; one is picked for each particle

	struct Particle { Vec3 m_Position, m_Velocity; float m_Age, m_Life, m_Size, m_Angle, m_Spin; int m_Picture; };

	void				Play(bool inAllBelow = true);
	void				Stop(bool inAllBelow = true);						///< Emits no more; the living ones fade
	void				Clear(bool inAllBelow = true);
	void				Emit(int inNum);
	bool				IsPlaying() const;									///< Emits, or has living ones
	std::vector<Particle> &GetParticles()									{ return m_Particles; }

private:
	friend class ParticleStepper;
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnDisabled() override;

	std::vector<Particle> m_Particles;
	float				m_Time = 0, m_Due = 0;
	bool				m_Emits = false;
};
