#pragma once
#include "game/world/triggers/TriggerSensor.h"
#include <memory>

/// The things that a TriggerSensor controls while it is enabled, and their reaction to each Regime
class TriggerTargets : public std::enable_shared_from_this<TriggerTargets>
{
public:
	using Regime = TriggerSensor::Regime;

	explicit			TriggerTargets(const TriggerSensor &inSensor);
	void				ActiveteAll(Regime inRegime)						{ Drive({ inRegime, true, m_Sensor.GetSpeed() }); }
	void				DeactivateAll(Regime inRegime)						{ Drive({ inRegime, false, 0 }); }

private:
	struct Order
	{
		bool			Is(Regime inRegime) const							{ return m_Regime == inRegime; }
		bool			Starts(Regime inRegime) const						{ return m_Regime == inRegime && m_IsOn; }

		Regime			m_Regime;
		bool			m_IsOn;
		float			m_Speed;
	};

	void				Drive(const Order &inOrder);
	void				DriveAnimation(Animation &ioAnimation, const Order &inOrder);
	void				DriveSound(AudioSource &ioSource, const Order &inOrder);
	void				DriveBehaviour(OneShotBehaviour &ioBehaviour, const Order &inOrder);
	void				DriveEmitter(size_t inIndex, const Order &inOrder);
	void				DriveLight(size_t inIndex, const Order &inOrder);
	static void			DriveParticles(ParticleSystem &ioSystem, const Order &inOrder);
	void				SendMessages(const Order &inOrder) const;
	/// Returns false when the target was played before. A target may be in several of the sensor's lists
	bool				MarkPlayed(Component &inTarget);

	const TriggerSensor &m_Sensor;
	std::vector<Ref<Component>> m_Played;
	std::vector<float>	m_OrigRanges;										///< The original range of each light
	/// One flag for each emitter, true while delayed requests to the emitter are still valid. The requests share the flag, which can therefore outlast this
	/// object
	std::vector<std::shared_ptr<bool>> m_WantEmit;
};
