#include "engine/core/World.h"
#include "engine/harness/Rehearsal.h"
#include "game/core/saves/SlotManager.h"
#include "tests/support/WorldTest.h"

struct SlotSelectionTest : WorldTest { };

TEST_F(SlotSelectionTest, IsUsedByFingerGamepadAndKeys)
{
	EXPECT_EQ(Rehearsal("SlotSelection").Play("play SlotSelection"), "");
}

TEST_F(SlotSelectionTest, ShowsWhoPlaysInEachSlot)
{
	Rehearsal page("SlotSelection");
	SlotManager::SetSlot(SlotManager::SlotID::SLOT_ID2);
	SlotManager::SetIntToCloud("KEY_CURRENT_CHARACTER", 2);
	SlotManager::SetIntToCloud("KEY_NEWGAME_PLUS_COUNTER", 2);
	World::LoadScene("SlotSelection");
	EXPECT_EQ(page.Play(R"script(
		wait 0.1
		expect /Interface/Camera/Anchor/Page/Slot2/DezoVuvo UISprite.enabled = true
		expect /Interface/Camera/Anchor/Page/Slot2/ZezovaRevav UISprite.enabled = false
		expect /Interface/Camera/Anchor/Page/Slot2/NewGamePlus UILabel.m_Text = "NG+(2)"
		expect /Interface/Camera/Anchor/Page/Slot1/DezoVuvo UISprite.enabled = false
		expect /Interface/Camera/Anchor/Page/Slot1/ZezovaRevav UISprite.enabled = false
		expect /Interface/Camera/Anchor/Page/Slot1/NewGamePlus UILabel.enabled = false
		expect SlotManager.m_SlotID = NONE
		expect DailyBonus.m_ShowPanelAfterLoad
		press Return
		wait 0.1
		expect SlotManager.m_SlotID = SLOT_ID2)script"), "") << "who only confirms goes on with his game";
}
