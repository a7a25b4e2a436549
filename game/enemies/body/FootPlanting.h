#pragma once
#include "engine/core/SceneObject.h"

class Human;

/// Keeps a foot where it stands until the clip lifts it, and makes a step of its own when the body has gone too far. Clips that fade into each
/// other, and turns on the spot, would let the foot slide
class FootPlanting final : public Component
{
public:
	FIELD(float, m_Reach, 0.22f);											///< Metres at scale 1 from where the clip has the foot. Further off it steps there
	FIELD(float, m_StepTime, 0.22f);										///< Seconds
	FIELD(float, m_StepHeight, 0.08f);										///< Metres at scale 1

private:
	struct Leg
	{
		Ref<SceneObject> m_Thigh, m_Shin, m_Foot;
		Vec3			m_Toes, m_Heel;										///< Where the clip put them in the last frame
		Vec3			m_Offset;											///< From where the clip puts the foot to where it stands
		bool			m_Stood = false;									///< In the last frame
		float			m_StepLeft = 0;										///< Of its own step, from 1 to 0
		Vec3			m_StepFrom;											///< The offset as the step began
	};

	void				OnCreated() override;
	void				OnLate() override;
	void				Follow(Leg &ioLeg, bool inCanStand) const;
	void				Step(Leg &ioLeg) const;
	void				Bend(const Leg &inLeg) const;

	Ref<Human>			m_Body;
	Leg					m_Legs[2];
};
