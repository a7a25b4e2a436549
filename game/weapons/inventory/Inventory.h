#pragma once
#include "engine/core/World.h"
#include "game/weapons/inventory/AbilityDefs.h"
#include "game/weapons/inventory/WeaponDefs.h"

/// What the player carries. Rounds are in a weapon's clip, as its shooter tells, or in the reserve, which only this one knows
class Inventory : public Component
{
public:
	using WeaponID = WeaponDefs::WeaponID;
	using WeaponSize = WeaponDefs::WeaponSize;
	using WeaponHolder = WeaponDefs::WeaponHolder;

	FIELD(std::vector<WeaponHolder>, m_Weapons);							///< At most one for each weapon
	FIELD(AbilityDefs::SpecialAbility, m_Ability);
	FIELD(int32_t, m_Money);
	FIELD(WeaponID, m_CurrentWeapon);
	FIELD(WeaponID, m_CurrentWeaponBig);
	FIELD(WeaponID, m_CurrentWeaponSmall);
	FIELD(WeaponID, m_CurrentWeaponGrenade);

	using AmmoEvent = Event<void (WeaponID inWeapon, int32_t inAmmoInClip, int32_t inClipSize, int32_t inAmmoCount)>;
	AmmoEvent			OnCurrentAmmoChanged;								///< The clip of the weapon in hand
	AmmoEvent			OnCurrentInventoryAmmoChanged;						///< Its reserve
	AmmoEvent			OnInventoryAmmoChanged;								///< Any reserve
	Event<void (WeaponID)> OnCurrentWeaponChanged;							///< Also when the value is the same
	Event<void (WeaponID)> OnWeaponAvailable;
	Event<void (WeaponID)> OnWeaponUnavailable;
	Event<void (WeaponID, bool inCanHit)> OnCurrentWeaponCanHit;
	Event<void (WeaponID, bool inIsZoomed)> OnCurrentWeaponZoomChanged;
	Event<void ()>		OnInventoryLoaded;
	Event<void (int32_t inMoney)> OnMoneyChanged;

	// ---- Looking up. A weapon that it doesn't know is no error
	bool				IsWeaponRegistered(WeaponID inWeapon) const			{ return FindWeapon(inWeapon) != nullptr; }
	bool				HasWeapon(WeaponID inWeapon) const;
	WeaponHolder *		GetWeapon(WeaponID inWeapon)						{ return const_cast<WeaponHolder *>(FindWeapon(inWeapon)); }
	WeaponHolder *		GetActiveWeaponBySize(WeaponSize inSize);
	WeaponSize			GetWeaponSizeByUCID(int32_t inSlot) const;
	int32_t				GetClipSize(WeaponID inWeapon) const;
	int32_t				GetTotalAmmo(WeaponID inWeapon) const;				///< Clip and reserve
	bool				IsAmmoFull(WeaponID inWeapon) const;				///< Also for one that it doesn't know
	static int			GetWeaponPriority(const WeaponHolder &inWeapon);
	int32_t				FindBestWeaponUCID() const;							///< Slot of the best one with rounds, but no explosive: that acts at once. -1: none

	// ---- Having
	bool				RegisterWeapon(int32_t inSlot, WeaponID inWeapon, int32_t inClipSize, int32_t inAmmoMax);	///< False when it is known
	bool				UpdateUC_ID(WeaponID inWeapon, int32_t inSlot);
	void				ChooseForItsSize(WeaponID inWeapon);				///< Its model is loaded from then on, in place of the one before
	void				ActivateWeapon(WeaponID inWeapon, bool inForce);	///< He gets it, and takes it in hand; forced, also while he reloads
	void				DeactivateWeapon(WeaponID inWeapon);
	void				DeactivateAllWeapons();

	// ---- Rounds
	int32_t				TakeAmmo(WeaponID inWeapon, int32_t inRequested, bool inSimulate);	///< Out of the reserve: as many as there are
	void				GiveAmmo(WeaponID inWeapon, int32_t inAmount);		///< Into the reserve: as many as he can carry
	int32_t				MoveAmmoToClip(WeaponID inWeapon, int32_t inRequested);
	void				UpdateCurrentAmmoInClip(WeaponID inWeapon, int32_t inAmmoInClip);	///< Told by each shooter
	void				UpdateCurrentAmmoTotal(WeaponID inWeapon, int32_t inAmmo);

	// ---- The rest
	WeaponID			CurrentWeapon() const								{ return m_CurrentWeapon; }
	void				SetCurrentWeapon(WeaponID inWeapon)					{ m_CurrentWeapon = inWeapon; OnCurrentWeaponChanged.Raise(inWeapon); }
	const AbilityDefs::SpecialAbility &CurrentAbility() const				{ return m_Ability; }
	bool				CurrentWeaponCanHit() const							{ return m_CurrentWeaponCanHit; }
	void				UpdateCanHitCurrentWeapon(bool inCanHit);
	bool				CurrentWeaponZoomed() const							{ return m_CurrentWeaponZoomed; }
	void				UpdateZoomCurrentWeapon(bool inIsZoomed);
	int32_t				GetMoney() const									{ return m_Money; }
	void				SetMoney(int32_t inAmount)							{ m_Money = inAmount; OnMoneyChanged.Raise(inAmount); }
	void				AddMoney(int32_t inAmount)							{ SetMoney(m_Money + inAmount); }

	void				ReadSavedData();
	void				UpdateDataAfterLoad();								///< Puts what was saved into the player's hands
	void				UpdateWeaponsAfterLoad();
	void				UpdateMoneyAfterLoad()								{ OnMoneyChanged.Raise(m_Money); }
	bool				IsInitialized() const								{ return m_IsInitialized; }

private:
	void				OnCreated() override;
	void				OnEnabled() override;
	const WeaponHolder *FindWeapon(WeaponID inWeapon) const;
	void				TellReserve(const WeaponHolder &inWeapon);
	Task				LoadLater();

	bool				m_CurrentWeaponCanHit = false, m_CurrentWeaponZoomed = false, m_IsInitialized = false;
};
