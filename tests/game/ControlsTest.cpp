#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "game/core/SlotManager.h"
#include "game/player/ControllerManager.h"
#include "game/player/JoystickManager.h"
#include "tests/WorldTest.h"

using ButtonType = ControllerManager::ButtonType;
using Axes = JoystickMapping::Axes;

/// Writes down what a player's parts would hear
struct ControlsTest : WorldTest
{
	void SetUp() override
	{
		WorldTest::SetUp();
		Input::Play::LetGo();												// No real device counts
		Scene("<object><ControllerManager/></object>" + m_Hud);
		ControllerManager::MoveFBLR_DoubleAxisChanged.Add(Owner(), [this](const auto &inPair) { m_Moves.push_back({ inPair.m_AxisVertical.m_ActualValue, inPair.m_AxisVertical.m_DeltaValue }); });
		ControllerManager::LookUDLR_DoubleAxisChanged.Add(Owner(), [this](const auto &inPair) { m_Look = { inPair.m_AxisHorizontal.m_ActualValue, inPair.m_AxisVertical.m_ActualValue }; });
		for (int i = 0; i < 14; ++i)
			ControllerManager::GetButton(ButtonType(i))->OnButtonStateChanged.Add(Owner(), [this, i](const auto &inState) { m_Presses += Text(inState.IsPressed()? "+" : "-", ToName(ButtonType(i)), " "); });
	}
	static Component *	Owner()									{ return World::FindFirst<ControllerManager>(); }
	std::string			TakePresses()							{ return std::exchange(m_Presses, { }); }
	static void			Frames(int inNum = 1)					{ for (int i = 0; i < inNum; ++i) World::Frame(0.02); }

	std::string			m_Hud, m_Presses;
	std::vector<Vec2>	m_Moves;
	Vec2				m_Look;
};

TEST_F(ControlsTest, EachKeyPressesItsButtonOnce)
{
	const std::pair<const char *, ButtonType> cases[] = { { "Mouse 1", ButtonType::Fire }, { "Mouse 2", ButtonType::Aim }, { "G", ButtonType::Explosion }, { "R", ButtonType::Reload },
		{ "Tab", ButtonType::SwitchWeapon }, { "Left Shift", ButtonType::SpecialAbility }, { "E", ButtonType::Use }, { "Z", ButtonType::Turn180Left }, { "X", ButtonType::Turn180Right },
		{ "Escape", ButtonType::Menu }, { "Space", ButtonType::Interaction }, { "Backspace", ButtonType::Exit }, { "Q", ButtonType::Panic }, { "F", ButtonType::ObjectiveHelper } };
	for (const auto &[key, button] : cases)
	{
		Input::Play::Hold(key, 1);
		Frames(3);
		EXPECT_EQ(TakePresses(), "+" + ToName(button) + " ") << key;
		Input::Play::Hold(key, 0);
		Frames(3);
		EXPECT_EQ(TakePresses(), "-" + ToName(button) + " ") << key;
	}
}

TEST_F(ControlsTest, TheEndOfAMoveIsToldTwice)
{
	Input::Play::Hold("W", 1);
	Frames(30);
	ASSERT_FALSE(m_Moves.empty());
	EXPECT_EQ(m_Moves.back(), Vec2(1, 0));
	m_Moves.clear();
	Frames(5);
	EXPECT_TRUE(m_Moves.empty());
	ControllerManager::SetMovingEnabled(false);
	ASSERT_EQ(m_Moves.size(), 1u);
	EXPECT_EQ(m_Moves[0], Vec2(0, -1));
	Frames(5);
	EXPECT_EQ(m_Moves.size(), 1u);
	ControllerManager::SetMovingEnabled(true);
	Frames(1);
	EXPECT_EQ(m_Moves.back(), Vec2(1, 1));
}

TEST_F(ControlsTest, TheMouseLooksByTheFrame)
{
	Input::LockCursor(true);
	Input::Play::MoveMouse({ 50, -10 });
	Frames();
	EXPECT_NEAR(m_Look.x, 1, 1e-5);
	EXPECT_NEAR(m_Look.y, -0.2f, 1e-5);
	Frames();
	EXPECT_EQ(m_Look, Vec2());
}

TEST_F(ControlsTest, AGamepadComesAndGoes)
{
	Input::Play::Hold("JA2-", 1);
	Frames(40);
	EXPECT_TRUE(m_Moves.empty());											// Nobody has noticed it yet
	Input::Play::ConnectPad("A madcatz pad");
	Frames(260);
	EXPECT_TRUE(JoystickManager::IsJoystickConnected());
	EXPECT_EQ(m_Moves.back().x, 1);
	Input::Play::Hold("JA3+", 1);
	Frames();
	EXPECT_NEAR(m_Look.x, 0.4f, 1e-5);										// Twenty a second
	Input::Play::Hold("JB7", 1);
	Frames();
	EXPECT_EQ(TakePresses(), "+Fire ");
	Input::Play::Hold("Mouse 1", 1);
	Frames();
	Input::Play::Hold("JB7", 0);
	Frames();
	EXPECT_EQ(TakePresses(), "");											// The mouse still holds it

	Input::Play::ConnectPad("A madcatz pad", false);
	Input::Play::ConnectPad("Moga Pro 2");
	Frames(280);
	EXPECT_FALSE(JoystickManager::IsJoystickConnected());
	Frames(280);
	EXPECT_EQ(JoystickManager::m_JoystickMapping, JoystickMapping::MOGAPRO_MAPPING);
}

TEST(JoystickMapping, GoesByTheNameOfThePad)
{
	const std::pair<const char *, const JoystickMapping::Mapping *> cases[] = { { "NVIDIA Corporation NVIDIA Controller v01.03", &JoystickMapping::NVIDIA_MAPPING },
		{ "sony playstation(r)3 controller", &JoystickMapping::PS3_MAPPING }, { "MotioninJoy Virtual Game Controller", &JoystickMapping::MOTIONJOY_MAPPING },
		{ "The MADCATZ one", &JoystickMapping::NVIDIA_MAPPING }, { "Moga Pro 2", &JoystickMapping::MOGAPRO_MAPPING }, { "Xbox", &JoystickMapping::FALLBACK_JOYSTICK_MAPPING }, { "", &JoystickMapping::FALLBACK_JOYSTICK_MAPPING } };
	for (const auto &[name, mapping] : cases) EXPECT_EQ(&JoystickManager::GetMapping(name), mapping) << name;
	for (const auto *mapping : { &JoystickMapping::NVIDIA_MAPPING, &JoystickMapping::MOGAPRO_MAPPING, &JoystickMapping::PS3_MAPPING, &JoystickMapping::MOTIONJOY_MAPPING, &JoystickMapping::IOS_MAPPING })
		EXPECT_EQ(int(mapping->size()), JoystickMapping::cNumAxes);
}

TEST_F(ControlsTest, ThePlayersOwnMappingWins)
{
	Input::Play::ConnectPad("Moga Pro");
	JoystickMapping::Mapping own = JoystickMapping::NVIDIA_MAPPING;
	own[size_t(Axes::Fire)] = "";
	own[size_t(Axes::Reload)] = "JB9";
	JoystickManager::SaveMapping(own);
	EXPECT_TRUE(JoystickManager::IsJoystickConnected());					// At once
	EXPECT_EQ(JoystickManager::m_JoystickMapping, own);
	Input::Play::Hold("JB7", 1);
	Input::Play::Hold("JB9", 1);
	Frames();
	EXPECT_EQ(TakePresses(), "+Reload ");

	SlotManager::SaveLocal(JoystickManager::KEY_JOYSTICK_MAPPING, JoystickMapping::Mapping{ "JA1+" });	// Too short
	JoystickManager::ForceRefreshMapping();
	EXPECT_EQ(JoystickManager::GetAxisName(Axes::MoveForwardBackward), "JA1+");
	EXPECT_EQ(JoystickManager::GetAxisName(Axes::Fire), "JB5");

	SlotManager::SetSlot(SlotManager::SlotID::NONE);						// While he chooses one
	JoystickManager::ForceRefreshMapping();
	EXPECT_EQ(JoystickManager::m_JoystickMapping, JoystickMapping::MOGAPRO_MAPPING);
}
