#include "engine/harness/Rehearsal.h"
#include "tests/support/WorldTest.h"

using ShowroomTest = WorldTest;

TEST_F(ShowroomTest, TheKitsPiecesCanBePushedAndClimbed)
{
	Write("Scenes/Pieces.xml", R"(<scene>
		<use template="Kit/Level"/>
		<use template="Player/Player"/>
		<object layer="AIGround"><BoxCollider m_Size="40 1 40" m_Center="0 -0.5 0"/></object>
		<use template="Kit/Crate" at="0 0 2"/>
		<use template="Kit/Stairs" at="5 0 2"/>
		<use template="Kit/Ramp" at="10 0 2"/>
	</scene>)");
	EXPECT_EQ(Rehearsal("Pieces").Play(R"(
		hold Vertical for 1.2
		expect /Crate at.z > 2.5
		walk to 0 0 0
		walk to 5 0 0
		walk to 5 0 4
		expect /Player at.y > 0.8
		walk to 5 0 0
		walk to 10 0 0
		walk to 10 0 4.5
		expect /Player at.y > 0.5
		walk to 10 0 0
		expect /Player at.y < 0.1
	)"), "");
}

TEST_F(ShowroomTest, APlatformThatComesDownDoesNotPushThePlayerThroughTheFloor)
{
	Write("Down.clip", "wrap ClampForever\nmove . 0: 0 2.3 0, 3: 0 0 0");
	Write("Scenes/Shaft.xml", R"(<scene>
		<use template="Kit/Level"/>
		<use template="Player/Player"/>
		<object layer="AIGround"><BoxCollider m_Size="20 1 20" m_Center="0 -0.5 0"/></object>
		<object name="Platform" at="0 2.3 0">
			<RigidBody m_IsKinematic="true"/><BoxCollider m_Size="2 0.12 2" m_Center="0 0.06 0"/><Animation m_Clips="Down"/>
		</object>
	</scene>)");
	EXPECT_EQ(Rehearsal("Shaft").Play(R"(
		expect /Platform at.y < 0.01 in 4
		wait 1
		expect /Player at.y >= 0
		walk to 0 0 4
		expect /Player at.y >= 0
	)"), "");
}

TEST_F(ShowroomTest, TheShowroomLoadsAndCanBeWalkedThrough) { EXPECT_EQ(Rehearsal("Showroom").Play("play Showroom"), ""); }
