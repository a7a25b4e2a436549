#include "engine/widgets/UISprite.h"
#include "game/player/BulletTime.h"

/// A thin bar that fills until the player can slow time again, and is grey until then. The bar is hidden while the mission doesn't allow the player to slow
/// time
class SpecialAbilityUpdater : public Component
{
	FIELD(Ref<UISprite>, m_Charge);
	FIELD(std::vector<Ref<UIWidget>>, m_Lit);
	FIELD(Color, m_Ready, 0x5F / 255.0f, 0xE6 / 255.0f, 1, 1);
	FIELD(Color, m_Recharging, 0x8F / 255.0f, 0xA6 / 255.0f, 0xAE / 255.0f, 1);
	FIELD(std::vector<Ref<SceneObject>>, m_Shown);							///< Shown while the player is allowed to slow time
	FIELD(std::vector<Ref<SceneObject>>, m_Instead);						///< Shown while the player isn't allowed to slow time

	void			OnFrame() override
	{
		const bool isLearned = BulletTime::IsEnabled();
		for (const Ref<SceneObject> &object : m_Shown) object->SetActive(isLearned);
		for (const Ref<SceneObject> &object : m_Instead) object->SetActive(!isLearned);
		if (!isLearned) return;
		m_Charge->m_Fill = Clamp01(float(BulletTime::AvailableIn().Normalized01()));
		for (const Ref<UIWidget> &widget : m_Lit) widget->m_Color = m_Charge->m_Fill < 1? m_Recharging : m_Ready;
	}
};
COMPONENT(SpecialAbilityUpdater);
