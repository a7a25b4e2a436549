#include "game/player/controls/Button.h"
#include "game/player/PlayerStatus.h"
#include "game/weapons/inventory/Inventory.h"

using WeaponID = WeaponDefs::WeaponID;

/// The reload button. It is hidden for some weapons that need no reload by hand, such as the bow
class ReloadButton : public Button
{
private:
	void			OnEnabled() override;
	void			OnInitialize() override;
	void			OnWeaponChanged(WeaponID inWeapon);
};
COMPONENT(ReloadButton);

void ReloadButton::OnEnabled()
{
	Button::OnEnabled();
	if (!PlayerStatus::m_Inventory) return;
	PlayerStatus::m_Inventory->OnCurrentWeaponChanged.Add(this, &ReloadButton::OnWeaponChanged, ELasts::WhileEnabled);
	if (m_IsInitialized) OnWeaponChanged(PlayerStatus::m_Inventory->CurrentWeapon());
}

void ReloadButton::OnInitialize()
{
	Button::OnInitialize();
	if (PlayerStatus::m_Inventory) OnWeaponChanged(PlayerStatus::m_Inventory->CurrentWeapon());
}

void ReloadButton::OnWeaponChanged(WeaponID inWeapon)
{
	static constexpr WeaponID cWithoutReload[] = { WeaponID::Hands, WeaponID::Paralyzer, WeaponID::Bow, WeaponID::Crossbow, WeaponID::ChainSaw };
	Show(m_UISprite, std::ranges::find(cWithoutReload, inWeapon) == std::end(cWithoutReload));
}
