#include "engine/harness/Rehearsal.h"
#include "tests/support/WorldTest.h"

using RoomTest = WorldTest;

TEST_F(RoomTest, AWalkThroughIt)
{
	std::string script;
	ASSERT_TRUE(Resources::ReadText("Rehearsals/Room", script));
	EXPECT_EQ(Rehearsal("Room").Play(script, "Room.txt"), "");
}

TEST_F(RoomTest, NobodyIsPushedThroughTheFloorByTheLift)
{
	EXPECT_EQ(Rehearsal("Room").Play(R"(
		set /Player at = -2 0.13 5.15
		call /Lift/Cabin/Button Press
		expect /Lift/Cabin at.y > 2.279 in 6
		set /Player at = -2 0.02 5.15
		call /Lift/Cabin/Button Press
		expect /Lift/Cabin at.y < 0.01 in 8
		wait 1
		expect /Player at.y > 0.09
		walk to 0 0 2
		expect /Player at.y >= 0
	)"), "");
}

TEST_F(RoomTest, WhoHasNoClipToWalkByWalksAllTheSame)
{
	EXPECT_EQ(Rehearsal("Room").Play(R"(
		set /Robot Patrol.m_WalkClip = Nothing
		set /Robot Patrol.m_Speed = 2
		wait 1
		expect /Robot at.z < -3 in 20
		expect /Robot at.z > 1 in 20
	)"), "");
}

TEST_F(RoomTest, ListsMayBeLeftEmpty)
{
	Write("Scenes/Bare.xml", R"(<scene>
		<object><BoxCollider m_Size="20 1 20" m_Center="0 -0.5 0"/></object>
		<object name="Walker"><CharacterController/><FirstPerson m_Head="." m_Feet="."/><AudioSource/></object>
		<use template="Room/Robot" at="5 0 0"/>
	</scene>)");
	EXPECT_EQ(Rehearsal("Bare").Play("hold Vertical for 1 \n expect /Walker at.z > 3 \n expect /Robot at = 5 0 0"), "");
}
