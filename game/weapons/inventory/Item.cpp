#include "game/weapons/inventory/Item.h"
#include "engine/core/Text.h"
#include "game/presentation/SpeechTable.h"
#include "game/progression/loot/LootDefs.h"

WeaponItem::WeaponItem(WeaponDefs::WeaponID inWeapon, std::string_view inTextID, bool inIsUpgrade)
	: Item(inIsUpgrade? ItemType::Upgrade : ItemType::Weapon, SpeechTable::GetSpeech(std::string(inTextID))), m_Weapon(inWeapon) { }

void WeaponItem::Consume()
{
	if (!DatabaseWrapper::IsWeaponPurchased(m_Weapon)) { DatabaseWrapper::ForceActivateWeapon(m_Weapon, false); return; }
	m_Upgrade = DatabaseWrapper::GetLowestUpgradeForWeapon(m_Weapon);
	if (m_Upgrade != DatabaseWrapper::UpgradeType::None) DatabaseWrapper::UpgradeWeapon(m_Weapon, m_Upgrade);
}

std::vector<std::string> WeaponItem::GetMessages() const
{
	if (m_Upgrade == DatabaseWrapper::UpgradeType::None) return { Text("New Weapon!\n", LootDefs::WEAPON_COLOR_NORMAL, Name()) };
	return { Text("Upgrade\n", LootDefs::WEAPON_COLOR_NORMAL, Name(), "[-]\n[", ToName(m_Upgrade), "]") };
}
