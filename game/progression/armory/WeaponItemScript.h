#pragma once
#include "engine/core/SceneObject.h"

class UIWidget;

/// A card in one of the armory's lists (content/Menus/Armory/Item.xml). A click selects it
class WeaponItemScript : public Component
{
public:
	FIELD(Ref<UIWidget>, m_Light);											///< Pulses while the card is highlighted
	FIELD(std::vector<Ref<UIWidget>>, m_Corners);							///< Each rests in its corner while the card is highlighted, and else hides

	void				SetName(std::string inName);
	void				SetWeaponSprite(std::string inSprite);
	void				SetPrice(float inCredits);
	void				SetPriceGold(float inBars);
	void				SetStatus(std::string inText);
	void				SetActive(bool inIsActive);							///< Highlights it

	void				OnClick();

private:
	void				OnFrame() override;

	bool				m_IsActive = false;
};
