#include "engine/picture/LightProbeManipulator.h"
#include "engine/picture/Room.h"
#include "tests/support/WorldTest.h"

/// Two rooms of 2 x 3 x 4 probes each, around x 0 and x 20, and a room without probes
struct LightProbeManipulatorTest : WorldTest
{
	void SetUp() override
	{
		WorldTest::SetUp();
		Scene(R"(<object name="West"><Room/></object><object at="40 0 0"><Room/></object><object name="East" at="20 0 0"><Room/></object>)");
		for (const char *name : { "West", "East" })
		{
			Room &room = World::Find(name)->Need<Room>();
			room.m_Probes = new LightProbes;
			room.m_Probes->m_First = room.GetObject().GetPosition();
			room.m_Probes->m_Step = { 2, 0.5f, 1 };
			std::ranges::copy(std::array{ 2, 3, 4 }, room.m_Probes->m_Counts);
			room.m_Probes->m_Probes.resize(24);
		}
		LightProbeManipulator::ReadCurrentLightProbes();
	}

	static constexpr Bounds cEverywhere{ { -50, -50, -50 }, { 50, 50, 50 } };
};

TEST_F(LightProbeManipulatorTest, AWrittenProbeLightsWhatStandsAtItsPosition)
{
	ASSERT_EQ(LightProbeManipulator::GetLightProbesIn(cEverywhere).size(), 48u);
	for (int index = 0; index < 48; ++index) LightProbeManipulator::SetProbeCoefficients(index, { { float(index), 0, 0 } });
	for (const auto &probe : LightProbeManipulator::GetLightProbesWithCoefficientsIn(cEverywhere))
	{
		bool isBaked;
		EXPECT_FLOAT_EQ(Room::GetLightAt(LightProbeManipulator::GetProbePosition(probe.m_Index), isBaked).m_All.x, float(probe.m_Index));
		EXPECT_EQ(probe.m_Coefficients.m_All.x, float(probe.m_Index));
	}
}

TEST_F(LightProbeManipulatorTest, ABoxFindsOnlyTheProbesInIt)
{
	EXPECT_EQ(LightProbeManipulator::GetLightProbesIn({ { 21, 0.75f, -1 }, { 23, 2, 1.5f } }).size(), 2u);
	EXPECT_EQ(LightProbeManipulator::GetLightProbesIn({ { 35, -5, -5 }, { 45, 5, 5 } }).size(), 0u);
}

TEST_F(LightProbeManipulatorTest, UnknownNumbersAndRoomsThatAreGoneReadAsZeros)
{
	World::Destroy(*World::Find("West"));
	World::Destroy(*World::Find("East"));
	World::Frame(0.02);
	for (const int index : { -1, 0, 48 })
	{
		LightProbeManipulator::SetProbeCoefficients(index, { { 1, 1, 1 } });
		EXPECT_EQ(LightProbeManipulator::GetProbeCoefficients(index).m_All.x, 0) << index;
	}
	EXPECT_EQ(LightProbeManipulator::GetLightProbesIn(cEverywhere).size(), 0u);
}
