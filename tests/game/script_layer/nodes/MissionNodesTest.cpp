#include "game/menus/ingame/InGameMenu.h"
#include "game/presentation/cutscenes/CameraBehavior.h"
#include "game/progression/wallet/GoldWrapper.h"
#include "tests/support/GraphTest.h"
#include "tests/support/LevelTest.h"

using MissionNodesTest = GraphTest;
using MissionEndTest = LevelTest;
using enum EMessage;

TEST_GRAPH(OwnCameraGraph)
{
	auto &flight = NewNode<FlowAct_PlayAnimationWithtCameraBehavior>();
	On(MESSAGE_ON, [&flight, this]() { flight.In(World::FindFirst<CameraBehavior>(), Clip, []() { Write("ended"); }); });
	On(MESSAGE_OFF, [&flight, this]() { flight.In(nullptr, Clip, []() { Write("no camera"); }); });
}

TEST_F(MissionNodesTest, AClipOnAChosenCameraReportsItsEndOnce)
{
	Write("Flight.clip", "length 2");
	LevelWithPlayer("<object name='Step'><OwnCameraGraph Clip='Flight'/></object>");
	Send("Step", MESSAGE_OFF);
	Run(1);
	Send("Step", MESSAGE_ON);
	Run(1);
	EXPECT_TRUE(CameraBehavior::IsPlaying());
	Run(3);
	EXPECT_EQ(TakeNotes(), "4 ended");
}

TEST_GRAPH(LastStepGraph)
{
	On(MESSAGE_ON, { GiveReward(Levels::Awakening00), GiveReward(Levels::Daily00), FinishLevel(Levels::Awakening01) });
}

TEST_F(MissionEndTest, AGraphPaysADailyRewardAndEndsTheLevel)
{
	World::Create("Step").Add<LastStepGraph>();
	const int gold = GoldWrapper::GetGoldAmount();
	Play("wait 0.1 \n call /Step Send MESSAGE_ON");
	EXPECT_EQ(GoldWrapper::GetGoldAmount(), gold + 4);
	Play("expect InGameMenu.m_View = Summary in 5");
}
