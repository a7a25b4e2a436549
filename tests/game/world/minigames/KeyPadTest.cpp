#include "game/world/minigames/KeyPad.h"
#include "game/world/minigames/MiniGameButton.h"
#include "tests/support/HeardSounds.h"
#include "tests/support/LevelTest.h"

struct KeyPadTest : LevelTest
{
	void Open(const char *inParameter)
	{
		m_Heard.clear();
		InGameMenu::StartMiniGame(MiniGameBase::MiniGameType::KeyPad, [this](int inReward) { m_Heard += Text("paid ", inReward); },
			[this]() { m_Heard += "failed"; }, inParameter);
		m_Pad = World::FindFirst<KeyPad>();
	}

	void Type(Device inDevice, std::string_view inDigits)
	{
		for (const char digit : inDigits) Press(inDevice, Text("KeyPad/Screen/Key", digit));
	}

	Ref<KeyPad>			m_Pad;
	std::string			m_Heard;
};

TEST_F(KeyPadTest, EveryDeviceTypesTheCode)
{
	for (const Device device : cDevices)
	{
		SCOPED_TRACE(int(device));
		const HeardSounds heard;
		Open("4801| true ");
		Play("wait 0.1");
		EXPECT_TRUE(m_Pad->m_HackedNumber->IsEnabled());
		Type(device, "9");
		Press(device, "KeyPad/Screen/ClearBtn");
		Type(device, "48017");
		EXPECT_EQ(m_Pad->m_Dial->m_Text, "[00FF00]4801");
		EXPECT_EQ(heard.GetMissing(m_Pad->GetObject()), "");
		EXPECT_TRUE(m_Level->RunUntil(4, [this]() { return !m_Heard.empty(); }));
		EXPECT_EQ(m_Heard, "paid 0");
	}
}

TEST_F(KeyPadTest, AnUnhackedPadTakesSixDigitsAndNoCode)
{
	Open("XXXXXXXXXX|False");
	Play("wait 0.1");
	EXPECT_FALSE(m_Pad->m_HackedNumber->IsEnabled());
	for (const char *key : { "1", "2", "\"Keypad 3\"", "4", "5", "6", "7" }) Play(Text("press ", key));
	EXPECT_EQ(m_Pad->m_Dial->m_Text, "123456");
	Play("press \"Pad B\" \n wait 0.6");
	EXPECT_EQ(m_Heard, "failed");
}

TEST_F(KeyPadTest, ABadParameterChangesNothing)
{
	Open("1|2|True");
	EXPECT_NE(m_Level->Play("wait 0.1").find("Invalid prameter: 1|2|True"), std::string::npos);
	EXPECT_EQ(m_Pad->m_TheNumber, "123456");
	EXPECT_FALSE(m_Pad->m_Hacked);
}

TEST_F(KeyPadTest, AKeyThatIsHitAgainInItsFlashComesToRest)
{
	Open("XXXXXXXXXX|False");
	Play("wait 0.5");
	const MiniGameButton &key = *Find("KeyPad/Screen/Key5").GetBelow<MiniGameButton>();
	const Color color = key.m_Sprite->m_Color;
	const Vec3 size = key.GetObject().GetLocalScale();
	Play("press 5 \n press 5");
	EXPECT_NE(key.m_Sprite->m_Color, color);
	Play("wait 0.6");
	EXPECT_EQ(key.m_Sprite->m_Color, color);
	EXPECT_EQ(key.GetObject().GetLocalScale(), size);
}

TEST_F(KeyPadTest, EnterAfterTypedDigitsClearsThem)
{
	Open("4801|True");
	Play("wait 0.1 \n press 1 \n press 2 \n wait 0.3");
	EXPECT_EQ(m_Pad->m_Dial->m_Text, "12");
	Play("press Return");
	EXPECT_EQ(m_Pad->m_Dial->m_Text, "");
}
