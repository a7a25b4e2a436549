#include "game/script_layer/nodes/EffectNodes.h"
#include "tests/support/GraphTest.h"

using EffectNodesTest = GraphTest;

TEST_GRAPH(DissolvingGraph)
{
	FlowAct_DissolveBRDF &node = NewNode<FlowAct_DissolveBRDF>();
	On(MESSAGE_ON, [&node, this]() { node.Dissolve(*One, { }, { }, Color(), 2); });
	On(MESSAGE_ONESHOT, [&node]()
	{
		const Res<Material> material = node.GetDissolveMaterial();
		if (!material) return Write("none");
		Write(material->GetColor(MaterialValue("_Dissolve")).r > 0.5f? "whole" : "burnt");
	});
}

TEST_F(EffectNodesTest, GetDissolveMaterialReturnsTheDissolvingMaterial)
{
	Level("<object name='Body'><DissolvingGraph One='.'/><MeshRenderer m_Mesh='Shapes/Box' m_Materials='Materials/Default'/></object>");
	Send("Body", EMessage::MESSAGE_ONESHOT);
	Send("Body", EMessage::MESSAGE_ON);
	Send("Body", EMessage::MESSAGE_ONESHOT);
	Run(2);
	Send("Body", EMessage::MESSAGE_ONESHOT);
	EXPECT_EQ(TakeNotes(), "0 none, 0 whole, 2 burnt");
}
