#pragma once
#include "engine/core/World.h"
#include "game/weapons/AbilityDefs.h"
#include "game/weapons/WeaponDefs.h"

/// What the player carries
class Inventory : public Component
{
public:
	FIELD(std::vector<WeaponDefs::WeaponHolder>, m_Weapons);						///< At most one for each weapon
	FIELD(AbilityDefs::SpecialAbility, m_Ability);
	FIELD(int32_t, m_Money);
	FIELD(WeaponDefs::WeaponID, m_CurrentWeapon);
	FIELD(WeaponDefs::WeaponID, m_CurrentWeaponBig);
	FIELD(WeaponDefs::WeaponID, m_CurrentWeaponSmall);
	FIELD(WeaponDefs::WeaponID, m_CurrentWeaponGrenade);

	Event<void (WeaponDefs::WeaponID)> OnCurrentWeaponChanged;						///< Also when the value is the same
	Event<void (WeaponDefs::WeaponID)> OnWeaponAvailable;
	Event<void (int32_t)> OnMoneyChanged;

	bool				IsWeaponRegistered(WeaponDefs::WeaponID inWeapon) const		{ return FindWeapon(inWeapon) != nullptr; }
	WeaponDefs::WeaponHolder *GetWeapon(WeaponDefs::WeaponID inWeapon)				{ return const_cast<WeaponDefs::WeaponHolder *>(FindWeapon(inWeapon)); }
	bool				RegisterWeapon(int32_t inSlot, WeaponDefs::WeaponID inWeapon, int32_t inClipSize, int32_t inAmmoMax);	///< False when it is known
	void				ActivateWeapon(WeaponDefs::WeaponID inWeapon, bool inForce);
	WeaponDefs::WeaponID CurrentWeapon() const										{ return m_CurrentWeapon; }
	void				SetCurrentWeapon(WeaponDefs::WeaponID inWeapon)				{ m_CurrentWeapon = inWeapon; OnCurrentWeaponChanged.Raise(inWeapon); }
	int32_t				GetMoney() const											{ return m_Money; }
	void				SetMoney(int32_t inAmount)									{ m_Money = inAmount; OnMoneyChanged.Raise(inAmount); }

private:
	const WeaponDefs::WeaponHolder *FindWeapon(WeaponDefs::WeaponID inWeapon) const;
};
