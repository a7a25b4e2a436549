#include "game/presentation/StateObjects.h"
#include "tests/support/WorldTest.h"

using AnimationStateObjectTest = WorldTest;

TEST_F(AnimationStateObjectTest, AClipSpeedsUpAndRunsDown)
{
	Write("Spin.clip", "wrap Loop\nturn . 0: 0 0 0, 1: 0 360 0");
	Scene(R"(<object name="Fan"><Animation m_Clips="Spin" m_PlaysWhenEnabled="false"/></object>)");
	Animation &animation = World::Find("Fan")->Need<Animation>();
	AnimationState &state = *animation.Find("Spin");
	StateObjects::AnimationStateObject fan(animation, animation, state, 1, 0.5f, 2);

	fan.GoToState(StateObjects::State::On);
	Run(1);
	EXPECT_NEAR(state.m_Speed, 1, 0.05);
	Run(2);
	EXPECT_EQ(state.m_Speed, 2);
	fan.GoToState(StateObjects::State::Off);
	Run(1);
	EXPECT_TRUE(animation.IsPlaying("Spin"));
	Run(1);
	EXPECT_FALSE(animation.IsPlaying("Spin"));
}
