#include "game/progression/armory/WeaponTrack.h"
#include <algorithm>

std::array<WeaponTrack, WeaponTrack::cNumTracks> WeaponTrack::GetAll(const Weapon &inWeapon)
{
	static constexpr WeaponTrack cAccuracy	{ "Accuracy", "Accuracy", &Weapon::AccuracyLevel, &Weapon::Accuracies };
	static constexpr WeaponTrack cDamage	{ "Damage", "Damage", &Weapon::DamageLevel, &Weapon::Damages };
	static constexpr WeaponTrack cReload	{ "Reload", "Reload", &Weapon::ReloadLevel, &Weapon::Reloads };
	static constexpr WeaponTrack cMagazine	{ "Magazine", "Magazine", &Weapon::MagazineLevel, &Weapon::Magazines };
	static constexpr WeaponTrack cPiercing	{ "Magazine", "Piercing", &Weapon::PiercingLevel, &Weapon::Piercinges };
	return { cAccuracy, cDamage, cReload, inWeapon.Magazines.size() > 1? cMagazine : cPiercing };
}

int WeaponTrack::CountBoughtLevels(const Weapon &inWeapon)
{
	return inWeapon.AccuracyLevel + inWeapon.DamageLevel + inWeapon.ReloadLevel + inWeapon.MagazineLevel + inWeapon.PiercingLevel;
}

bool WeaponTrack::HasUpgrades(const Weapon &inWeapon)
{
	return std::ranges::any_of(GetAll(inWeapon), [&](const WeaponTrack &inTrack) { return inTrack.Find(inWeapon, 1) != nullptr; });
}

const WeaponTrack::Property *WeaponTrack::Find(const Weapon &inWeapon, int inLevel) const
{
	const std::vector<Property> &properties = inWeapon.*m_Properties;
	return size_t(inLevel) < properties.size()? &properties[size_t(inLevel)] : nullptr;
}

std::string WeaponTrack::GetBaseText(const Weapon &inWeapon) const
{
	const Property *const base = Find(inWeapon, 0);
	return base != nullptr? base->ShortInfo : "";
}

std::string WeaponTrack::GetBoughtText(const Weapon &inWeapon) const
{
	const Property *const bought = Find(inWeapon, inWeapon.*m_Level);
	return bought != nullptr && inWeapon.*m_Level > 0? bought->ShortInfo : "";
}
