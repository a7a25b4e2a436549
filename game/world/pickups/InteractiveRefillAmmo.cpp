#include "game/world/pickups/InteractiveRefillAmmo.h"
#include "engine/core/World.h"
#include "game/player/PlayerStatus.h"
#include "game/presentation/SpeechTable.h"
#include "game/weapons/inventory/Inventory.h"
#include "game/world/pickups/Finds.h"

COMPONENT(InteractiveRefillAmmo);

static constexpr int cPlenty = 9999;
static constexpr float cLifeAfterUse = 5;									// Seconds

bool InteractiveRefillAmmo::OnUse()
{
	Inventory &inventory = *PlayerStatus::m_Inventory;
	for (const WeaponDefs::WeaponID weapon : { inventory.m_CurrentWeaponBig, inventory.m_CurrentWeaponSmall, inventory.m_CurrentWeaponGrenade })
		if (weapon != WeaponDefs::WeaponID::Error) inventory.GiveAmmo(weapon, cPlenty);
	ShowPickUpMessage(SpeechTable::GetSpeech("WEP00_011.A"));
	World::Destroy(GetObject(), cLifeAfterUse);
	return InteractiveObject::OnUse();
}
