#include "engine/widgets/UISprite.h"
#include "game/player/BulletTime.h"

/// Thin bars that fill one after the other until the player can slow time again. Before he has learned it, nothing tells of it
class SpecialAbilityUpdater : public Component
{
	FIELD(std::vector<Ref<UISprite>>, m_Bars);
	FIELD(std::vector<Ref<SceneObject>>, m_Shown);							///< Once he has learned it
	FIELD(std::vector<Ref<SceneObject>>, m_Instead);						///< Until then

	void			OnFrame() override
	{
		const bool isLearned = BulletTime::IsEnabled();
		for (const Ref<SceneObject> &object : m_Shown) object->SetActive(isLearned);
		for (const Ref<SceneObject> &object : m_Instead) object->SetActive(!isLearned);
		if (!isLearned) return;
		const float charged = float(BulletTime::AvailableIn().Normalized01()) * float(m_Bars.size());
		for (size_t i = 0; i < m_Bars.size(); ++i)
			if (m_Bars[i]) m_Bars[i]->m_Fill = Clamp01(charged - float(i));
	}
};
COMPONENT(SpecialAbilityUpdater);
