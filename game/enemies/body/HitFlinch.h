#pragma once
#include "game/weapons/damage/Destruction.h"
#include "engine/sound/AudioClip.h"

class Human;

/// Shows each hit that a standing body survives: the trunk of the Human on the same object jerks away from the hit, in addition to the clip that plays.
/// This never interrupts an action
class HitFlinch final : public Component
{
public:
	FIELD(Ref<SceneObject>, m_Bone);
	FIELD(float, m_LeastAngle, 9);											///< Degrees, for the lightest hit
	FIELD(float, m_MostAngle, 26);											///< Degrees, for a hit that takes half of the body's full health, or more
	FIELD(float, m_Duration, 0.35f);										///< Seconds
	FIELD(std::vector<Res<AudioClip>>, m_Sounds);
	FIELD(float, m_SoundPause, 0.9f);										///< Shortest time between two sounds, in seconds

private:
	void				OnCreated() override;
	void				OnLate() override;
	bool				OnDamage(const Destruction::Damage &inDamage);

	Ref<Human>			m_Body;
	Vec3				m_Axis;												///< The axis of the bend, in world space
	float				m_Angle = 0;
	double				m_Start = 0;
	double				m_NextSound = 0;
	Quat				m_Posed, m_Bent;									///< The bone's rotation before and after the last bend
};
