#include "game/menus/hud/WeaponUpdater.h"
#include "engine/widgets/UIRoot.h"
#include "game/menus/hud/MessageManager.h"
#include "game/player/PlayerStatus.h"
#include "game/presentation/SpeechTable.h"
#include "game/weapons/inventory/Inventory.h"

COMPONENT(WeaponUpdater);

using WeaponID = WeaponDefs::WeaponID;

static constexpr Color cClipFull{ 0.89f, 0.96f, 0.97f, 1 }, cClipLow{ 1, 0.65f, 0.17f, 1 }, cClipEmpty{ 1, 0.23f, 0.17f, 1 };
static constexpr float cLowClip = 0.25f;									// The clip counts as low from this fraction downwards
static constexpr float cRefusalTime = 2;									// Seconds

static Color GetClipColor(int32_t inAmmoInClip, int32_t inClipSize, int32_t inAmmoCount)
{
	if (inClipSize == 1 && inAmmoCount > 0) return cClipFull;				// A bow is empty after each shot, so that is no reason for a warning
	if (inAmmoInClip <= 0) return cClipEmpty;
	return float(inAmmoInClip) <= cLowClip * float(inClipSize)? cClipLow : cClipFull;
}

void WeaponUpdater::OnCreated()
{
	UIRoot *const root = GetObject().GetAbove<UIRoot>();
	if (root == nullptr) return;
	SceneObject *const parent = root->GetObject().GetParent();
	m_CrossUpdater = (parent != nullptr? *parent : root->GetObject()).GetBelow<CrossUpdater>(EInactive::Include);
}

void WeaponUpdater::OnEnabled()
{
	m_THIS = this;
	ControllerManager::OnGroupsSwitched.Add(this, [this](uint32_t inGroups, uint32_t inFree)
	{
		if (inGroups & ControllerManager::Group::Shooting) SetVisibleRequest(inFree & ControllerManager::Group::Shooting);
	}, ELasts::WhileEnabled);
	if (!PlayerStatus::m_Inventory) return;
	Inventory &inventory = *PlayerStatus::m_Inventory;
	inventory.OnCurrentWeaponChanged.Add(this, &WeaponUpdater::OnWeaponChanged, ELasts::WhileEnabled);
	inventory.OnCurrentAmmoChanged.Add(this, &WeaponUpdater::OnAmmoChanged, ELasts::WhileEnabled);
	inventory.OnCurrentInventoryAmmoChanged.Add(this, &WeaponUpdater::OnAmmoChanged, ELasts::WhileEnabled);
	inventory.OnWeaponRefused.Add(this, [](const std::string &inWhyID) { MessageManager::AddMessage(SpeechTable::GetSpeech(inWhyID), cRefusalTime); },
		ELasts::WhileEnabled);
}

void WeaponUpdater::OnDisabled() { if (m_THIS == this) m_THIS = { }; }

void WeaponUpdater::OnFirstRun()
{
	OnAmmoChanged(WeaponID::Hands, 0, 0, 0);
	OnWeaponChanged(PlayerStatus::m_Inventory? PlayerStatus::m_Inventory->CurrentWeapon() : WeaponID::Error);
}

void WeaponUpdater::SetVisibleRequest(bool inIsVisible)
{
	m_RequestedVisible = inIsVisible;
	if (PlayerStatus::m_Inventory && PlayerStatus::m_Inventory->IsWeaponRegistered(PlayerStatus::m_Inventory->CurrentWeapon()))
		OnWeaponChanged(PlayerStatus::m_Inventory->CurrentWeapon());
}

void WeaponUpdater::OnWeaponChanged(WeaponID inWeapon)
{
	Show(inWeapon);
	const WeaponDefs::WeaponHolder *const holder = PlayerStatus::m_Inventory? PlayerStatus::m_Inventory->GetWeapon(inWeapon) : nullptr;
	// A weapon without rounds reports no change, so its numbers are shown now
	if (holder != nullptr) OnAmmoChanged(inWeapon, holder->m_AmmoInClip, holder->m_ClipSize, holder->m_AmmoCount);
}

void WeaponUpdater::Show(WeaponID inWeapon)
{
	using enum WeaponID;
	const bool isShown = m_RequestedVisible && inWeapon != Error && inWeapon != Hands;
	for (const WeaponSpriteInfo &info : m_WeaponSprites)
		if (info.m_Sprite) info.m_Sprite->SetEnabled(m_RequestedVisible && info.m_Weapon == inWeapon);
	for (const Ref<UIWidget> &widget : m_HideWidgetWhenNoWeapon)
		if (widget) widget->SetEnabled(isShown);
	for (const Ref<Button> &button : m_HideButtonWhenNoWeapon)
		if (button) button->SetEnabled(isShown);
	if (m_CrossUpdater) m_CrossUpdater->SetEnabled(isShown && !IsGrenade(inWeapon) && inWeapon != TripMine);
	if (m_InfinityIcon) m_InfinityIcon->SetEnabled(isShown && (inWeapon == ChainSaw || inWeapon == Paralyzer));
	if (isShown && m_AimButton) m_AimButton->SetEnabled(inWeapon != Bow);
}

void WeaponUpdater::OnAmmoChanged(WeaponID inWeapon, int32_t inAmmoInClip, int32_t inClipSize, int32_t inAmmoCount)
{
	const bool isCounted = inWeapon != WeaponID::Paralyzer && inWeapon != WeaponID::ChainSaw && !IsGrenade(inWeapon);
	auto write = [isCounted](const Ref<UILabel> &inLabel, const std::string &inText) { if (inLabel) inLabel->m_Text = isCounted? inText : ""; };
	write(m_AmmoCounter, m_ReserveCounter? Text(inAmmoInClip) : Text(inAmmoInClip, "/", inAmmoCount));
	write(m_ReserveCounter, Text("/ ", inAmmoCount));
	if (m_AmmoCounter) m_AmmoCounter->m_Color = GetClipColor(inAmmoInClip, inClipSize, inAmmoCount);
	if (!m_Magazine) return;
	m_Magazine->m_Color = GetClipColor(inAmmoInClip, inClipSize, inAmmoCount);
	for (const WeaponSpriteInfo &info : m_WeaponSprites)
		if (info.m_Weapon == inWeapon) m_Magazine->m_Sprite = info.m_Round;
	m_Magazine->m_NumRounds = isCounted? inClipSize : 0;
	m_Magazine->m_NumLeft = inAmmoInClip;
}
