#include "game/world/devices/FlickeringLamp.h"
#include "engine/core/Random.h"
#include "engine/core/SceneObject.h"

COMPONENT(FlickeringLamp);

Task FlickeringLamp::Flicker()
{
	for (;;)
	{
		co_await Seconds(Random::Range(0.5f, m_LongestRest));
		for (int left = Random::Range(2, 6); left > 0; --left)
		{
			m_Shine->SetActive(false);
			co_await Seconds(Random::Range(0.03f, 0.1f));
			m_Shine->SetActive(true);
			co_await Seconds(Random::Range(0.03f, 0.15f));
		}
	}
}
