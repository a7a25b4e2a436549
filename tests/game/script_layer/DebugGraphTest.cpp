#include "game/script_layer/DebugGraph.h"
#include "game/script_layer/runtime/FlowMaster.h"
#include "tests/support/GraphTest.h"

namespace
{
	struct DebuggedExample final : DebugGraph
	{
		DebuggedExample() : DebugGraph("Example") { }

		FIELD(int, m_NumCalls);

		void Wire() override
		{
			const Node source{ "source", "Source" };
			auto note = [this](std::string_view inName) { return Relay({ inName, inName }, NotingGraph::Note(std::string(inName))); };
			On(MESSAGE_ON, EventRelay(source, { note("first"), note("second") }));
			On(MESSAGE_OFF, EventRelay(source, DelayRelay({ "delay", "Delay" }, 1).Then(note("late"))));
			On(MESSAGE_TOGGLE, EventRelay(source, [this, call = Relay({ "call", "Call" }, { })]() { for (int i = 0; i < m_NumCalls; ++i) call.Run(); }));
		}
	};
}
COMPONENT(DebuggedExample);

struct DebugGraphTest : GraphTest
{
	void Begin(int inNumCalls, std::vector<std::string> inBreakpoints = { })
	{
		Level(Text("<object name='Step'><DebuggedExample m_NumCalls='", inNumCalls, "'/></object>"));
		FlowMaster::GetMaster()->m_Breakpoints = std::move(inBreakpoints);
	}
};

TEST_F(DebugGraphTest, ABreakpointOnTheSourcePutsOffTheChainAndDropsEventsMeanwhile)
{
	Begin(0, { "source" });
	Send("Step", EMessage::MESSAGE_ON);
	Send("Step", EMessage::MESSAGE_OFF);
	EXPECT_EQ(TakeNotes(), "");
	EXPECT_EQ(FlowMaster::GetMaster()->m_CurrentBreakpoint, "source");
	Run(2);
	EXPECT_EQ(TakeNotes(), "0 first, 0 second");
	EXPECT_EQ(FlowMaster::GetMaster()->m_CurrentBreakpoint, "");
}

TEST_F(DebugGraphTest, ABreakpointOnANodeDropsTheStepsBesideIt)
{
	Begin(0, { "first" });
	Send("Step", EMessage::MESSAGE_ON);
	Run(1);
	EXPECT_EQ(TakeNotes(), "0 first");
}

TEST_F(DebugGraphTest, EachEventMayMakeCallsUpToTheLimit)
{
	Begin(DebugGraph::MaxRelayCallCount - 1);
	Send("Step", EMessage::MESSAGE_TOGGLE);
	Send("Step", EMessage::MESSAGE_TOGGLE);
	Send("Step", EMessage::MESSAGE_OFF);
	Run(2);
	EXPECT_EQ(TakeNotes(), "1 late");
}

TEST_F(DebugGraphTest, AGraphThatHasReachedTheLimitStaysStopped)
{
	Begin(DebugGraph::MaxRelayCallCount);
	Send("Step", EMessage::MESSAGE_OFF);
	Send("Step", EMessage::MESSAGE_TOGGLE);
	EXPECT_EQ(TakeErrors().size(), 0);
	Run(2);
	const std::vector<std::string> errors = TakeErrors();
	ASSERT_FALSE(errors.empty());
	EXPECT_NE(errors[0].find("Possible infinite loop detected in Flow Example.flow at Delay."), std::string::npos) << errors[0];
	EXPECT_EQ(TakeNotes(), "");
}
