#include "engine/picture/Picture.h"
#include "engine/picture/Room.h"
#include "tests/support/WorldTest.h"

using RoomShapeTest = WorldTest;

TEST_F(RoomShapeTest, ACorridorRoundAHallTakesNothingFromIt)
{
	Scene("<object name='Hall'><Room m_Size='20 9 20'/></object>"
		"<object name='Corridor'><Room m_Center='0 0 12' m_Size='28 3 4'><m_MoreBoxes><box m_Center='12 0 0' m_Size='4 3 20'/></m_MoreBoxes></Room></object>");
	EXPECT_EQ(Room::At({ 5, 0, 5 })->GetObject().GetName(), "Hall");
	EXPECT_EQ(Room::At({ 12, 0, 5 })->GetObject().GetName(), "Corridor");
	EXPECT_EQ(Room::At({ -12, 0, 5 }), nullptr);
	EXPECT_TRUE(World::Find("Corridor")->Need<Room>().GetBounds().Contains({ 12, 0, -9 })) << "the corridor's bounds leave out the part round the corner";
}

TEST_F(RoomShapeTest, FogChangesWithoutAJumpFromRoomToRoom)
{
	Scene("<object><Atmosphere m_FogDensity='0.01'/></object><object><Room m_FogDensity='0.05'/></object><object at='0 0 10'><Room/></object>"
		"<object at='0 0 5'><Doorway/></object>");
	EXPECT_FLOAT_EQ(Room::GetFogAt({ 0, 0, 0 }).a, 0.05f);
	EXPECT_FLOAT_EQ(Room::GetFogAt({ 0, 0, 10 }).a, 0.01f) << "a room without a fog of its own doesn't have the scene's fog";
	for (float z = 0; z < 10; z += 0.1f) EXPECT_NEAR(Room::GetFogAt({ 0.5f, 0.5f, z }).a, Room::GetFogAt({ 0.5f, 0.5f, z + 0.1f }).a, 0.002f) << z;
}
