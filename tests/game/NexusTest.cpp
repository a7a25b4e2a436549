#include "engine/harness/Rehearsal.h"
#include "engine/input/Input.h"
#include "game/core/PlayerPrefsDefs.h"
#include "game/core/SlotManager.h"
#include "game/player/PlayerStatus.h"
#include "game/weapons/Inventory.h"
#include "tests/WorldTest.h"

struct NexusTest : WorldTest { };

/// Walks, shoots, reloads, bursts things, changes weapons, dies and goes on, by keys and mouse
TEST_F(NexusTest, APlayerDoesAllThatHeCan)
{
	Rehearsal range("Nexus");
	EXPECT_EQ(range.Play("play Range"), "");
}

TEST_F(NexusTest, TheMouseCanBeFreed)
{
	Rehearsal range("Nexus");
	range.Run(0.1);
	for (bool isLocked : { true, false, true })
	{
		EXPECT_EQ(Input::IsCursorLocked(), isLocked);
		EXPECT_EQ(range.Play("press Menu \n wait 0.1"), "");
	}
}

TEST_F(NexusTest, HisFriendHasWeaponsOfHisOwn)
{
	SlotManager::SetSlot(SlotManager::SlotID::SLOT_ID1);
	SlotManager::SetIntToCloud(PlayerPrefsDefs::KEY_CURRENT_CHARACTER, int32_t(PlayerStatus::PlayerCharacter::DezoVuvo));
	World::LoadScene("Nexus");
	Run(1);
	EXPECT_EQ(PlayerStatus::m_Inventory->CurrentWeapon(), WeaponDefs::WeaponID::RemShotGun);
	EXPECT_TRUE(PlayerStatus::m_Inventory->HasWeapon(WeaponDefs::WeaponID::SmashWeston));
}
