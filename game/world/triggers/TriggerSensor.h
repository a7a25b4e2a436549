#pragma once
#include "engine/physics/PhysicsWorld.h"
#include "game/core/components/OneShotBehaviour.h"

class Animation;
class AudioSource;
class EmitterBase;
class Light;
class ParticleSystem;
class TriggerTargets;

/// A zone that drives lists of things when somebody comes in and when the last one has left. It needs a trigger collider on its object
class TriggerSensor : public OneShotBehaviour
{
public:
	/// How the lists react: switched on and off, played forwards and backwards, fired, scaled by nearness, only switched on, only switched off
	CLASS_ENUM(Regime, None, OnOff, Direction, OneShot, Speed, On, Off)

	struct EmitterHolder
	{
		FIELD(float, m_DelayBetweenEmits, 0.05f);							///< Seconds
		FIELD(std::vector<Ref<EmitterBase>>, m_Emitters);
	};

	FIELD(Regime, m_Type);
	FIELD(std::vector<std::string>, m_LayerMask, "Player");					///< Names of the layers that count
	FIELD(bool, m_IsOnAtStart);												///< The other way round: on while it is empty
	FIELD(int, m_TriggerCount, 1);											///< It removes itself after so many leaves
	FIELD(EmitterHolder, m_EmitterHolder);
	FIELD(std::vector<Ref<OneShotBehaviour>>, m_MusicChangers);
	FIELD(std::vector<Ref<AudioSource>>, m_Audio);
	FIELD(std::vector<Ref<Light>>, m_Lights);
	FIELD(std::vector<Ref<Animation>>, m_Animation);
	FIELD(std::vector<Ref<ParticleSystem>>, m_Particle);					///< Emit one particle when fired
	FIELD(std::vector<Ref<ParticleSystem>>, m_ParticleSystem);
	FIELD(std::vector<Ref<OneShotBehaviour>>, m_Others);
	FIELD(std::vector<Ref<SceneObject>>, m_FlowObjects);					///< Get behaviour messages: graphs and doors

	void				DoOneShot() override;								///< Fires all lists, whatever the regime
	bool				IsRunning() const									{ return m_IsRunning; }
	float				GetSpeed() const;									///< 1 near the middle, 0 at the border or when it is empty
	std::vector<std::string> FindIgnoredLists() const;						///< One line for each list that has entries, though the regime never drives it

private:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnFirstRun() override;
	void				OnFrame() override;
	void				OnDisabled() override;
	void				OnEntered(const Contact &inContact) override;
	void				OnLeft(const Contact &inContact) override;
	void				RemoveSelf();

	std::vector<Ref<Collider>> m_WhatIsInside;
	uint32_t			m_Layers = 0;
	float				m_MaxDist = 0;										///< From the middle to the farthest side
	bool				m_IsRunning = false;
	std::shared_ptr<TriggerTargets> m_BigOne;								///< Made anew at each enabling
};
