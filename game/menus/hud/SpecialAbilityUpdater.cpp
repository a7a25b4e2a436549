#include "engine/widgets/UISprite.h"
#include "game/player/BulletTime.h"

/// Thin bars that fill one after the other until the player can slow time again
class SpecialAbilityUpdater : public Component
{
	FIELD(std::vector<Ref<UISprite>>, m_Bars);

	void			OnFrame() override
	{
		const float charged = BulletTime::IsEnabled()? float(BulletTime::AvailableIn().Normalized01()) * float(m_Bars.size()) : 0;
		for (size_t i = 0; i < m_Bars.size(); ++i)
			if (m_Bars[i]) m_Bars[i]->m_Fill = Clamp01(charged - float(i));
	}
};
COMPONENT(SpecialAbilityUpdater);
