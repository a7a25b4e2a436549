#include "tests/support/GraphTest.h"

using MotionNodesTest = GraphTest;
using enum EMessage;

TEST_GRAPH(TweenSwitchGraph)
{
	FlowAct_ToggleTween &node = NewNode<FlowAct_ToggleTween>();
	const FlowAct_ToggleTween::Players players{ One->Get<TweenPlayer>() };
	const FlowAct_ToggleTween::Options reports{ .m_OnOut = []() { Write("on"); }, .m_OffOut = []() { Write("off"); }, .m_Finished = []() { Write("end"); } };
	FlowAct_ToggleTween::Options anew = reports;
	anew.m_Reset = true;
	On(MESSAGE_ON, [=, &node]() { node.TurnOn(players, "Up", reports); });
	On(MESSAGE_OFF, [=, &node]() { node.TurnOff(players, "Up", reports); });
	On(MESSAGE_TOGGLE, [=, &node]() { node.Toggle(players, "Up", reports); });
	On(MESSAGE_ONESHOT, [=, &node]() { node.TurnOn(players, "Up", anew); });
}

TEST_F(MotionNodesTest, ANamedTweenReportsItsStartItsPauseAndItsEndOncePerPlay)
{
	Level("<object name='Step'><TweenSwitchGraph One='.'/><TweenPlayer><m_Tweens>"
		"<t m_Name='Up' m_To='0 1 0' m_Delay='0.5' m_Seconds='2'/><t m_Name='Down'/></m_Tweens></TweenPlayer></object>");
	for (const EMessage message : { MESSAGE_ON, MESSAGE_OFF, MESSAGE_TOGGLE })
	{
		Send("Step", message);
		Run(1);
	}
	Run(1);
	EXPECT_EQ(TakeNotes(), "0.5 on, 1 off, 1.5 off, 2.5 on, 3.5 end, 3.5 end");
	Send("Step", MESSAGE_ONESHOT);
	Run(3);
	EXPECT_EQ(TakeNotes(), "6.5 end");
}
