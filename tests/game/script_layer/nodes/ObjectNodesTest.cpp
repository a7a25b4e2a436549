#include "tests/support/GraphTest.h"

using ObjectNodesTest = GraphTest;

TEST_F(ObjectNodesTest, OnlyTheObjectNearestToThePlayerStaysOn)
{
	const std::string objects = "<object name='Far' at='9 0 0'/><object name='Near' at='0 0 -2' active='false'/><object name='Tie' at='0 0 -2'/>";
	auto switchNearest = [](std::initializer_list<const char *> inNames)
	{
		ObjectList list;
		for (const char *name : inNames) list.push_back(&At(name));
		FlowAct_ToggleObjectNearestPlayer::TurnOn(list);

		std::string active;
		for (const Ref<SceneObject> &object : list)
			if (object->IsActive()) active += object->GetName();
		return active;
	};

	LevelWithPlayer(objects);
	EXPECT_EQ(switchNearest({ "Far", "Near", "Tie" }), "Near");
	Level(objects);
	EXPECT_EQ(switchNearest({ "Far", "Tie" }), "") << "Without a player none is nearest";
	EXPECT_EQ(switchNearest({ "Far" }), "Far") << "A single one needs no player";
}
