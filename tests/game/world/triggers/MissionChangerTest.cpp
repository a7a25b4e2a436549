#include "game/world/triggers/MissionChanger.h"
#include "tests/support/DeviceTest.h"

using MissionChangerTest = DeviceTest;

TEST_F(MissionChangerTest, AnExitWithoutALevelLeadsNowhere)
{
	Level("<use template='Kit/LevelExit' at='0 0 3'/>");
	EXPECT_EQ(CountLogged("No level specified in MissionChanger!"), 1);
	TakeErrors();
	GoTo({ 0, 0, 4.5f });
	EXPECT_FALSE(Get<MissionChanger>("Exit").m_Used);
}

TEST_F(MissionChangerTest, OnlyThePlayerEndsTheMission)
{
	Level("<use template='Kit/LevelExit' next='Awakening01' at='0 0 3' layer='Default'/><use template='Kit/Crate' at='0.5 0.5 4.5'/>");
	EXPECT_FALSE(Get<MissionChanger>("Exit").m_Used);
	GoTo({ -0.5f, 0, 4.5f });
	EXPECT_TRUE(Get<MissionChanger>("Exit").m_Used);
}
