#include "tests/support/GraphTest.h"
#include "game/weapons/damage/BattleManager.h"

using FlowGraphTest = GraphTest;
using enum EMessage;
using Errors = std::vector<std::string>;

TEST_GRAPH(DelayGraph)
{
	On(MESSAGE_ON, Delay(2).Then(Note("two")));
	On(MESSAGE_OFF, { Delay(0).Then(Note("zero")), Delay(-1).Then(Note("never")), Note("started") });
}

TEST_F(FlowGraphTest, ADelayRestartsAndStandsStillWhileItsObjectIsOff)
{
	Level("<object name='Step'><DelayGraph/></object>");
	Send("Step", MESSAGE_ON);
	Run(1.5);
	Send("Step", MESSAGE_ON);
	Run(1);
	At("Step").SetActive(false);
	Run(10);
	At("Step").SetActive(true);
	Run(5);
	EXPECT_EQ(TakeNotes(), "13.5 two");
}

TEST_F(FlowGraphTest, ADelayOfZeroEndsAtTheNextUpdateAndANegativeOneNever)
{
	Level("<object name='Step'><DelayGraph/></object>");
	Send("Step", MESSAGE_OFF);
	EXPECT_EQ(TakeNotes(), "0 started");
	Run(5, 0.1);
	EXPECT_EQ(TakeNotes(), "0.1 zero");
}

TEST_GRAPH(LastLinkGraph) { On(MESSAGE_ON, { Note("begins"), Delay(0.1f).Then(Note("ends")) }); }
TEST_GRAPH(FirstLinkGraph) { On(MESSAGE_ON, Delay(0.1f).Then(Send(MESSAGE_ON, One))); }

/// If a delay counted the frame in which it begins, a long frame could end it at once, before mission steps that should come first
TEST_F(FlowGraphTest, ADelayDoesntCountTheFrameInWhichItBegins)
{
	Level("<object name='First'><FirstLinkGraph One='/Last'/></object><object name='Last'><LastLinkGraph/></object>");
	Send("First", MESSAGE_ON);
	Run(1, 0.1);
	EXPECT_EQ(TakeNotes(), "0.1 begins, 0.2 ends");
}

TEST_GRAPH(ListeningGraph)
{
	On(MESSAGE_ON, Note("owner"));
	On(One, { MESSAGE_ON, MESSAGE_TOGGLE }, Note("variable"));
}

TEST_F(FlowGraphTest, TheOwnerIsHeardFromTheFirstRunAndNothingIsHeardTwice)
{
	Level("<object name='Zone'/><object name='Step' active='false'><ListeningGraph One='/Zone'/></object>");
	auto sendToBoth = []()
	{
		Send("Step", MESSAGE_ON);
		Send("Zone", MESSAGE_TOGGLE);
		return TakeNotes();
	};
	EXPECT_EQ(sendToBoth(), "");
	At("Step").SetActive(true);
	EXPECT_EQ(sendToBoth(), "0 variable");
	World::Frame(0);
	EXPECT_EQ(sendToBoth(), "0 owner, 0 variable");
	At("Step").SetActive(false);
	EXPECT_EQ(sendToBoth(), "");
	At("Step").SetActive(true);
	EXPECT_EQ(sendToBoth(), "0 owner, 0 variable");
}

TEST_GRAPH(TalkingGraph)
{
	On(MESSAGE_ON, { TurnOff(Owner), Say("One").Then(Note("one")).Then(Say("Two")).Then({ Note("two"), Delay(1).Then(Note("delay")) }), Note("sent") });
}

TEST_F(FlowGraphTest, LinesGoOnWhileTheStepIsOffButDelaysWait)
{
	Level("<object name='Step'><TalkingGraph/></object>");
	Send("Step", MESSAGE_ON);
	Run(10);
	At("Step").SetActive(true);
	Run(2);
	EXPECT_EQ(TakeNotes(), "0 sent, 1 one, 3 two, 11 delay");
}

TEST_F(FlowGraphTest, ALineMayOutliveItsGraph)
{
	Level("<object name='Step'><TalkingGraph/></object>");
	Send("Step", MESSAGE_ON);
	World::Destroy(At("Step"));
	Run(4);
	EXPECT_EQ(TakeNotes(), "0 sent");
}

TEST_GRAPH(HandOverGraph) { On(BattleEnd, { Note(GetObject().GetName()), TurnOff(Owner), TurnOn(One) }); }

TEST_F(FlowGraphTest, OneBattleEndsOnlyOneStep)
{
	Level("<object name='A'><HandOverGraph One='/B'/></object><object name='B' active='false'><HandOverGraph One='/A'/></object>");
	for (int battle = 0; battle < 3; ++battle)
	{
		BattleManager::OnBattleEnd.Raise();
		Run(1);
	}
	EXPECT_EQ(TakeNotes(), "0 A, 1 B, 2 A");
}

TEST_GRAPH(SwitchingGraph)
{
	On(MESSAGE_ON, { Send(MESSAGE_ENABLE, Many), TurnOn(Optional(Other)), Note("sent"), TurnOff(Many), Note("switched") });
}

TEST_F(FlowGraphTest, ATargetThatIsGoneIsAnErrorAndTheFlowGoesOn)
{
	Level("<object name='Step'><SwitchingGraph Many='/A, /B, /C'/></object>"
		"<object name='A'><MessageNotingGraph/></object><object name='B'/><object name='C'><MessageNotingGraph/></object>");
	World::Destroy(At("B"));
	World::Frame(0);
	Send("Step", MESSAGE_ON);
	EXPECT_EQ(TakeNotes(), "0 MESSAGE_ENABLE, 0 MESSAGE_ENABLE, 0 sent, 0 switched");
	EXPECT_FALSE(At("C").IsActive());
	EXPECT_EQ(TakeErrors(), (Errors{ "SendMessage - Target is NULL! (Step)", "Flow: an object to switch is missing" }));
}

TEST_GRAPH(NeedyGraph)
{
	On(One, MESSAGE_ON, { TurnOn(One), TurnOff(Optional(Other)), Say("One"), Say("Three").Then(Note("went on")), Start(AW00_P_Obj2) });
	On(MESSAGE_OFF, { Cutscene(Clip), PlayAnimation(Many, "Wave") });
	On(MESSAGE_TOGGLE, { Say("Three").Then(Note("went on")), Note("next") });
}

TEST_F(FlowGraphTest, WhatALevelLacksIsOneErrorAtItsLoad)
{
	Write("Flight.clip", "fly 0: Step, 1: Nowhere");
	Level("<object name='Step' active='false'><NeedyGraph Clip='Flight' Many='/_Flow'/></object>");
	EXPECT_EQ(TakeErrors(), Errors{ "Scenes/Test.xml: /Step NeedyGraph: One isn't set; the level has no line \"Three\"; the level has no objective "
		"AW00_P_Obj2; the level has no cut-scene camera; the clip Flight names the mark \"Nowhere\", which the level lacks; /_Flow has no clip \"Wave\"" });

	At("Step").SetActive(true);
	World::Frame(0);
	Send("Step", MESSAGE_TOGGLE);
	EXPECT_EQ(TakeNotes(), "0 went on, 0 next");
	EXPECT_EQ(TakeErrors(), Errors{ "PlaySpeech(): Invalid SpeechID: Three" });
}

TEST_GRAPH(MasterGraph)
{
	On(Master, GraphStart, Note("start"));
	On(Master, GraphLateStart, Note("late"));
	On(Master, MESSAGE_ON, Note("message"));
}

TEST_F(FlowGraphTest, AMasterThatComesLateIsFoundAndStartsOnce)
{
	Scene("<object name='Step'><MasterGraph/></object><object name='_Flow' active='false'><FlowMaster/></object>"
		"<object name='Late' active='false'><MasterGraph/></object>");
	Run(1);
	At("_Flow").SetActive(true);
	Run(1);
	At("Late").SetActive(true);
	Run(1);
	Send("_Flow", MESSAGE_ON);
	EXPECT_EQ(TakeNotes(), "1 start, 1 late, 3 message, 3 message");
}
