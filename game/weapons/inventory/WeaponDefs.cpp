#include "game/weapons/inventory/WeaponDefs.h"
#include "engine/core/Log.h"
#include "game/player/PlayerStatus.h"
#include "game/weapons/inventory/Inventory.h"

using WeaponID = WeaponDefs::WeaponID;
using WeaponSize = WeaponDefs::WeaponSize;
using PlayerCharacter = PlayerStatus::PlayerCharacter;

/// GetAllWeaponsBySize returns the weapons in this order
static constexpr std::pair<WeaponID, WeaponSize> cWeaponSizeMap[] =
{
	{ WeaponID::Hands, WeaponSize::None }, { WeaponID::Paralyzer, WeaponSize::Special },
	{ WeaponID::M1912Future, WeaponSize::Small }, { WeaponID::SmashWeston, WeaponSize::Small }, { WeaponID::Gaussian, WeaponSize::Small },
	{ WeaponID::ChainSaw, WeaponSize::Small },
	{ WeaponID::AK48, WeaponSize::Big }, { WeaponID::RemShotGun, WeaponSize::Big }, { WeaponID::Commando, WeaponSize::Big },
	{ WeaponID::Hammershot, WeaponSize::Big },
	{ WeaponID::Spassitel, WeaponSize::Big }, { WeaponID::Karabina, WeaponSize::Big }, { WeaponID::Bow, WeaponSize::Big },
	{ WeaponID::Crossbow, WeaponSize::Big },
	{ WeaponID::MiniGun, WeaponSize::Big }, { WeaponID::Rarira, WeaponSize::Big },
	{ WeaponID::FragGrenade, WeaponSize::Explosive }, { WeaponID::ShockGrenade, WeaponSize::Explosive }, { WeaponID::TripMine, WeaponSize::Explosive }
};

static constexpr std::pair<WeaponID, PlayerCharacter> cCharacterWeaponsMap[] =
{
	{ WeaponID::M1912Future, PlayerCharacter::ZezovaRevav }, { WeaponID::AK48, PlayerCharacter::ZezovaRevav },
		{ WeaponID::Commando, PlayerCharacter::ZezovaRevav }, { WeaponID::Karabina, PlayerCharacter::ZezovaRevav },
	{ WeaponID::SmashWeston, PlayerCharacter::DezoVuvo }, { WeaponID::RemShotGun, PlayerCharacter::DezoVuvo },
	{ WeaponID::Hammershot, PlayerCharacter::DezoVuvo }, { WeaponID::Spassitel, PlayerCharacter::DezoVuvo }
};

WeaponDefs::WeaponHolder::WeaponHolder(WeaponID inWeapon, int32_t inAmmo, int32_t inClipSize, int32_t inAmmoMax, int32_t inSlot)
{
	m_WeaponID = inWeapon;
	m_WeaponSize = GetSizeOfWeapon(inWeapon);
	m_ClipSize = inClipSize;
	m_AmmoCount = inAmmo;
	m_AmmoMax = m_AmmoMaxOriginal = inAmmoMax;
	m_UC_ID = inSlot;
}

WeaponSize WeaponDefs::GetSizeOfWeapon(WeaponID inWeapon)
{
	for (const auto &[weapon, size] : cWeaponSizeMap)
		if (weapon == inWeapon) return size;
	return WeaponSize::None;
}

std::vector<WeaponID> WeaponDefs::GetAllWeaponsBySize(WeaponSize inSize)
{
	std::vector<WeaponID> found;
	for (const auto &[weapon, size] : cWeaponSizeMap)
		if (size == inSize) found.push_back(weapon);
	return found;
}

std::vector<WeaponID> WeaponDefs::GetPlayersWeaponFromWeaponSize(WeaponSize inSize)
{
	std::vector<const WeaponHolder *> carried;
	if (PlayerStatus::m_Inventory)
		for (const WeaponHolder &holder : PlayerStatus::m_Inventory->m_Weapons)
			if (holder.m_Enabled && holder.m_WeaponSize == inSize) carried.push_back(&holder);
	if (carried.size() > 1) Log::Error("Invalid number of same size weapons(", ToName(inSize), "): ", carried.size(), "[", DebugOutputWeapons(carried), "]");

	std::vector<WeaponID> found;
	for (const WeaponHolder *holder : carried) found.push_back(holder->m_WeaponID);
	if (found.empty())
		for (const auto &[weapon, character] : cCharacterWeaponsMap)
			if (character == PlayerStatus::CurrentCharacter && GetSizeOfWeapon(weapon) == inSize) found.push_back(weapon);
	return found;
}

WeaponID WeaponDefs::GetPlayersWeaponFromWeaponSize(WeaponSize inSize, std::span<const WeaponID> inAvailable)
{
	for (WeaponID weapon : GetPlayersWeaponFromWeaponSize(inSize))
		if (std::find(inAvailable.begin(), inAvailable.end(), weapon) != inAvailable.end()) return weapon;
	return WeaponID::Error;
}

std::string WeaponDefs::DebugOutputWeapons(const std::vector<const WeaponHolder *> &inWeapons)
{
	std::string names;
	for (const WeaponHolder *holder : inWeapons) names.append(names.empty()? "" : "|").append(ToName(holder->m_WeaponID));
	return names;
}
