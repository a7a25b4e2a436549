#include "engine/core/World.h"
#include "game/core/components/OneShotBehaviour.h"

/// Releases an enemy that stands in the scene and doesn't come from an emitter: it switches the object on and sends it a message
class Unleash : public OneShotBehaviour
{
	FIELD(Ref<SceneObject>, m_Enemy);
	FIELD(std::string, m_Message);											///< May be empty

	void DoOneShot() override
	{
		if (!m_Enemy) return;
		m_Enemy->SetActive(true);
		if (!m_Message.empty()) World::Send(*m_Enemy, m_Message, EReach::Object, EReceiver::Required);
	}
};
COMPONENT(Unleash);
