#pragma once
#include "engine/widgets/UILabel.h"
#include "engine/widgets/UISprite.h"

/// The boss's health bar on the HUD. BossHpUpdater drives it. Without a HUD nothing happens
class BossHpUpdaterGUI : public Component
{
public:
	FIELD(Ref<UISprite>, m_HPBar);
	FIELD(std::vector<Ref<UISprite>>, m_HPBorders);
	FIELD(Ref<UILabel>, m_NameLabel);

	static void			ShowBar(bool inEnabled);
	static void			SetName(const std::string &inName);
	static void			UpdateHP(float inHP);								///< 0 to 1
	static void			ShowShield(bool inIsShielded);						///< The bar is steel instead of red while shots do next to nothing

private:
	void				OnCreated() override;

	Color				m_BarColor;
	STATIC_FIELD(Ref<BossHpUpdaterGUI>, m_THIS);
};
