#include "engine/core/SceneObject.h"
#include "game/player/AugmentationData.h"
#include "game/player/PlayerStatus.h"
#include <optional>

/// While the player is in the trigger volumes on this component's object, the paralyzer's charge jumps to further enemies, as if the player had bought that
/// upgrade
class JumpingCharge : public Component
{
	FIELD(float, m_Probability, 1);											///< Probability of the first jump. It is halved for each further one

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

	std::optional<float> m_Own;											///< The probability that the player has outside of the volumes
};
COMPONENT(JumpingCharge);
