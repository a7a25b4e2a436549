#include "tests/support/GraphTest.h"

/// Notes every message that reaches its object
TEST_GRAPH(MessageNotingGraph)
{
	Listen(Owner, &Flow_CustomEvents::OnCustomEvent, [](const CustomEvent &inEvent) { Write(inEvent.m_Name); });
}

void NotingGraph::Write(const std::string &inText) { sNotes += Text(sNotes.empty()? "" : ", ", std::round(Clock::Now() * 10) / 10, " ", inText); }

void GraphTest::SetUp()
{
	WorldTest::SetUp();
	TakeNotes();
	Write("Lines.xml", R"(<template><object><SpeechTable><m_SpeechTable>
		<row m_ID="One" m_Text="ten chars."/><row m_ID="Two" m_Text="twenty of characters"/>
	</m_SpeechTable></SpeechTable></object></template>)");
}

void GraphTest::Level(const std::string &inObjects)
{
	Scene("<object name='_Flow'><FlowMaster/><TimeManager/><use template='Lines'/></object>" + inObjects);
}

void GraphTest::LevelWithPlayer(const std::string &inObjects)
{
	Scene("<use template='Kit/Level' lines='Lines'/><use template='Player/Player'><StartingWeapons/></use>"
		"<object at='0 -0.5 0' layer='AIGround'><BoxCollider m_Size='60 1 60'/></object>" + inObjects);
	Run(1);
}

SceneObject &GraphTest::At(const char *inPath) { return *Ref<SceneObject>(World::Find(inPath)); }

void GraphTest::Send(const char *inObject, EMessage inMessage)
{
	FlowAct_SendBehaviorEventToTarget::SendMessage(inMessage, { &At(inObject) }, At(inObject), EReach::AllBelow);
}
