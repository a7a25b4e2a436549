#include "engine/core/SceneObject.h"
#include "game/player/PlayerStatus.h"
#include "game/progression/augmentations/AugmentationData.h"
#include <optional>

/// Whoever stands in the trigger volumes on its object has a paralyzer whose charge jumps, as if he had bought that
class JumpingCharge : public Component
{
	FIELD(float, m_Probability, 1);											///< Of the first jump; half of it for each one after

	void OnEntered(const Contact &) override								{ if (!m_Own) m_Own = Exchange(m_Probability); }
	void OnLeft(const Contact &) override									{ GiveBack(); }
	void OnDisabled() override												{ GiveBack(); }

	static std::optional<float> Exchange(float inProbability)
	{
		if (!PlayerStatus::m_Augmentations) return { };
		return std::exchange(PlayerStatus::m_Augmentations->ParalyzerMultiHit, inProbability);
	}

	void GiveBack()
	{
		if (m_Own) Exchange(*std::exchange(m_Own, { }));
	}

	std::optional<float> m_Own;											///< What he came with
};
COMPONENT(JumpingCharge);
