#include "engine/core/SceneObject.h"
#include "engine/picture/Camera.h"

/// Shrinks before the player's eyes, where it would hide what he must use
class MarkerPointer final : public Component
{
public:
	FIELD(float, m_GoneWithin, 0.8f);										///< Metres from the eyes
	FIELD(float, m_WholeFrom, 1.6f);										///< Metres from the eyes

private:
	void OnLate() override
	{
		static constexpr float cLeast = 0.001f;
		const Camera *const camera = Camera::GetMain();
		if (camera == nullptr) return;
		const float distance = GetDistance(camera->GetObject().GetPosition(), GetObject().GetPosition());
		const float size = std::clamp((distance - m_GoneWithin) / (m_WholeFrom - m_GoneWithin), cLeast, 1.0f);
		if (size != GetObject().GetLocalScale().x) GetObject().SetLocalScale({ size, size, size });
	}
};
COMPONENT(MarkerPointer);
