#include "engine/core/World.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include "game/player/rig/fp_Timer.h"
#include "game/weapons/inventory/Inventory.h"
#include "game/world/pickups/InteractiveAmmo.h"

// What the range's store offers

using WeaponID = WeaponDefs::WeaponID;

static Inventory *GetInventory() { return PlayerStatus::m_Inventory.Get(); }

/// Who comes with empty hands gets what belongs to his character
class StartingWeapons : public Component
{
	void OnFirstRun() override
	{
		Inventory *const inventory = GetInventory();
		if (inventory == nullptr) return;
		for (WeaponID weapon : { inventory->m_CurrentWeaponSmall, inventory->m_CurrentWeaponBig })
		{
			WeaponDefs::WeaponHolder *const holder = inventory->GetWeapon(weapon);
			if (holder == nullptr || inventory->GetActiveWeaponBySize(holder->m_WeaponSize) != nullptr) continue;
			holder->m_Enabled = true;
			inventory->SetCurrentWeapon(weapon);
		}
	}
};
COMPONENT(StartingWeapons);

/// A weapon that lies there for all who don't have it. One of each size can be carried: the other one comes back to its place
class CounterWeapon : public InteractiveWeaponSimple
{
	void OnCreated() override
	{
		InteractiveWeaponSimple::OnCreated();
		Inventory *const inventory = GetInventory();
		if (inventory == nullptr) return;
		const auto refresh = [this](WeaponID) { ShowIfMissing(); };
		inventory->OnWeaponAvailable.Add(this, refresh);
		inventory->OnWeaponUnavailable.Add(this, refresh);
		inventory->OnInventoryLoaded.Add(this, &CounterWeapon::ShowIfMissing);
	}

	void ShowIfMissing() { GetObject().SetActive(!GetInventory()->HasWeapon(m_Weapon)); }

	bool OnUse() override
	{
		if (PlayerStatus::m_Player->IsReloading() || !PlayerStatus::m_Player->IsActive()) return false;	// In a moment; the dead take nothing
		return InteractiveWeaponSimple::OnUse();
	}
};
COMPONENT(CounterWeapon);

/// Rounds for what he carries at the moment. There are always more
class CounterAmmo : public InteractiveAmmo
{
	FIELD(std::string, m_TextID);
	FIELD(float, m_ComesBackIn, 6);											///< Seconds

	void OnCreated() override												// What it is for is seen when he comes
	{
		InteractiveObject::OnCreated();
		m_AmmoTextID = m_TextID;
	}

	bool OnUse() override
	{
		const WeaponDefs::WeaponHolder *const held = GetInventory()->GetActiveWeaponBySize(m_WeaponSize);
		if (held == nullptr) return false;
		m_Weapon = held->m_WeaponID;
		OnFirstRun();														// Counts what is in it for this weapon
		if (!InteractiveAmmo::OnUse()) return false;
		fp_Timer::In(this, m_ComesBackIn, [this]() { GetObject().SetActive(true); });
		return true;
	}
};
COMPONENT(CounterAmmo);
