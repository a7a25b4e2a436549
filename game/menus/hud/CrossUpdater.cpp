#include "game/menus/hud/CrossUpdater.h"
#include "engine/widgets/UI.h"
#include "game/player/PlayerStatus.h"
#include "game/weapons/inventory/Inventory.h"

COMPONENT(CrossUpdater);

// Also listens while it is hidden, since the value is only reported when it changes
void CrossUpdater::OnCreated() { PlayerStatus::OnWeaponImprecisionChanged.Add(this, &CrossUpdater::OnWeaponImprecisionChanged); }

void CrossUpdater::OnEnabled()
{
	if (PlayerStatus::m_Inventory)
	{
		Inventory &inventory = *PlayerStatus::m_Inventory;
		m_CurrentWeapon = inventory.CurrentWeapon();
		m_CanUseWeapon = inventory.CurrentWeaponCanHit();
		m_IsZoomed = inventory.CurrentWeaponZoomed();
		inventory.OnCurrentWeaponChanged.Add(this, &CrossUpdater::OnWeaponChanged, ELasts::WhileEnabled);
		inventory.OnCurrentWeaponCanHit.Add(this, &CrossUpdater::OnCanHitChanged, ELasts::WhileEnabled);
		inventory.OnCurrentWeaponZoomChanged.Add(this, &CrossUpdater::OnZoomChanged, ELasts::WhileEnabled);
	}
	Refresh();
}

void CrossUpdater::OnWeaponImprecisionChanged(float inImprecision)
{
	m_Imprecission = inImprecision;
	Refresh();
	if (inImprecision < 0) return;
	auto move = [distance = m_PixelsPerDegree * inImprecision](const Ref<UISprite> &inArm, const Vec3 &inDirection)
	{
		if (inArm) inArm->GetObject().SetLocalPosition(inDirection * distance);
	};
	move(m_CrossLeft, -cRight);
	move(m_CrossRight, cRight);
	move(m_CrossUp, cUp);
	move(m_CrossDown, -cUp);
}

void CrossUpdater::OnWeaponChanged(WeaponDefs::WeaponID inWeapon)
{
	m_CurrentWeapon = inWeapon;
	m_CanUseWeapon = false;
	Refresh();
}

void CrossUpdater::OnCanHitChanged(WeaponDefs::WeaponID inWeapon, bool inCanHit)
{
	m_CurrentWeapon = inWeapon;
	m_CanUseWeapon = inCanHit;
	Refresh();
}

void CrossUpdater::OnZoomChanged(WeaponDefs::WeaponID inWeapon, bool inIsZoomed)
{
	m_CurrentWeapon = inWeapon;
	m_IsZoomed = inIsZoomed;
	Refresh();
}

bool CrossUpdater::IsCovered() const
{
	if (!m_Message || !m_Message->IsLive() || m_Message->m_Text.empty()) return false;
	const Bounds text = UI::GetPlace(*m_Message);
	return text.m_Min.x < 0 && text.m_Max.x > 0 && text.m_Min.y < 0 && text.m_Max.y > 0;
}

void CrossUpdater::OnFrame()
{
	if (std::exchange(m_IsCovered, IsCovered()) != m_IsCovered) Refresh();
}

void CrossUpdater::Refresh()
{
	const bool isShown = IsEnabled() && GetObject().IsActive() && !m_IsCovered;
	const bool isParalyzer = m_CurrentWeapon == WeaponDefs::WeaponID::Paralyzer, isSaw = m_CurrentWeapon == WeaponDefs::WeaponID::ChainSaw;
	auto show = [isShown](const Ref<UISprite> &inMark, bool inIsOn) { if (inMark) inMark->SetEnabled(isShown && inIsOn); };
	show(m_ParalyzerEnabled, isParalyzer && m_CanUseWeapon);
	show(m_ParalyzerDisabled, isParalyzer && !m_CanUseWeapon);
	for (const auto &arm : { m_CrossLeft, m_CrossRight, m_CrossUp, m_CrossDown }) show(arm, !isParalyzer && !isSaw && !m_IsZoomed && m_Imprecission >= 0);
}
