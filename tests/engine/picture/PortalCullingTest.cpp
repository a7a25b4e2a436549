#include "engine/picture/Camera.h"
#include "engine/picture/Room.h"
#include "engine/picture/PortalCulling.h"
#include "tests/support/WorldTest.h"

/// Three rooms along z, 4 x 3 x 6 m each, with a doorway after the first and the second
struct PortalCullingTest : WorldTest
{
	void SetUp() override
	{
		WorldTest::SetUp();
		Scene("<object name='A' at='0 1.5 3'><Room m_Size='4 3 6'/></object><object name='B' at='0 1.5 9.2'><Room m_Size='4 3 6'/></object><object name='C' at='0 1.5 15.4'><Room m_Size='4 3 6'/></object>"
			"<object name='AB' at='0 1.2 6.1'><Doorway/></object><object name='BC' at='1 1.2 12.3'><Doorway m_Size='1 2'/></object>");
	}

	static Row Along(const Vec3 &inAxis, const Vec3 &inEye) { return { inAxis.x, inAxis.y, inAxis.z, -inAxis.Dot(inEye) }; }

	/// Which of the rooms' middles are seen, for boxes of 20 cm that belong to nobody
	std::string See(const Vec3 &inEye, const Vec3 &inForward)
	{
		const Quat turn = Quat::LookAt(inForward);
		// 90 degrees, no near or far end
		const Row view[4] = { Along(turn * cRight, inEye), Along(turn * cUp, inEye), Along(turn * cForward, inEye), Along(turn * cForward, inEye) };
		m_Culling.Look(view, inEye);
		std::string seen;
		for (const char *name : { "A", "B", "C" })
			if (m_Culling.Sees(nullptr, World::Find(name)->GetPosition(), { 0.1f, 0.1f, 0.1f })) seen += name;
		return seen;
	}

	void Open(const char *inDoorway, bool inIsOpen = true) { World::Find(inDoorway)->Get<Doorway>()->m_IsOpen = inIsOpen; }

	PortalCulling m_Culling;
};

TEST_F(PortalCullingTest, RoomsShowThroughOpenDoorways)
{
	EXPECT_EQ(See({ 0, 1.6f, 1 }, cForward), "A");
	Open("AB");
	EXPECT_EQ(See({ 0, 1.6f, 1 }, cForward), "AB");
	Open("BC");
	EXPECT_EQ(See({ 0, 1.6f, 1 }, cForward), "AB");								// The doorways aren't in line: C's middle stays hidden
	EXPECT_EQ(See({ -1.2f, 1.6f, 2 }, Vec3{ 1.7f, 0, 10 }), "AB");
	EXPECT_EQ(See({ 1.6f, 1.6f, 9 }, Vec3{ -0.5f, 0, 3 }), "C");
	Open("AB", false);
	EXPECT_EQ(See({ 0, 1.6f, 1 }, cForward), "A");
	EXPECT_EQ(See({ 0, 1.6f, 11.5f }, -cForward), "B");
	EXPECT_EQ(See({ 0, 1.6f, -5 }, cForward), "ABC");								// From outside
}

/// Nothing may vanish around who walks through a door or stands in it
TEST_F(PortalCullingTest, WhoStandsInADoorwaySeesBothRooms)
{
	Open("AB");
	for (float z = 4; z < 8; z += 0.05f)
		for (const Vec3 &way : { cForward, Vec3{ 0.7f, 0, 0.7f }, Vec3{ -0.9f, 0, 0.4f } })
		{
			See({ 0.3f, 1.6f, z }, way);
			for (float ahead = 0.3f; ahead < 3; ahead += 0.3f)
			{
				const Vec3 point = Vec3{ 0.3f, 1.6f, z } + way.GetNormalized() * ahead;
				const bool isInDoorway = std::abs(point.z - 6.1f) < 0.2f, isSeen = std::abs(point.x) < 0.9f || (point.z < 6) == (z < 6.1f);
				if (isSeen && !isInDoorway && std::abs(point.x) < 1.9f)
					EXPECT_TRUE(m_Culling.Sees(nullptr, point, { 0.05f, 0.05f, 0.05f })) << z << " " << way.x << " " << ahead;
			}
		}
}

TEST_F(PortalCullingTest, WhatReachesIntoTwoRoomsBelongsToBoth)
{
	const Vec3 door{ 0, 1.2f, 6.1f }, half{ 1, 1.2f, 0.15f };
	See({ 0, 1.6f, 1 }, cForward);
	EXPECT_TRUE(m_Culling.Sees(nullptr, door, half));
	EXPECT_FALSE(m_Culling.Sees(World::Find("B")->Get<Room>(), door, half));
	EXPECT_TRUE(m_Culling.Sees(nullptr, { 0, 1.5f, 40 }, half));						// In no room at all
	See({ 0, 1.6f, 9 }, -cForward);
	EXPECT_TRUE(m_Culling.Sees(nullptr, door, half));
	EXPECT_TRUE(m_Culling.Sees(nullptr, { -2, 1, 6.6f }, { 0, 0.5f, 0.4f }));			// A stain on the wall, where the room ends
	See({ 0, 1.6f, 14 }, -cForward);
	EXPECT_FALSE(m_Culling.Sees(nullptr, door, half));
}

TEST_F(PortalCullingTest, OfALargeMeshOnlyTheSeenClustersAreDrawn)
{
	const Res<Mesh> mesh = new Mesh;
	for (const float x : { -1.8f, 0.0f, 1.8f }) mesh->AddBox({ x, 1.5f, 7 }, { 0.2f, 0.2f, 0.2f });
	mesh->ComputeClusters(1);
	ASSERT_EQ(mesh->m_Clusters.size(), 3u);
	const uint32_t box = uint32_t(mesh->m_Indices.size() / 3);
	auto getRange = [&](const Vec3 &inEye, const Vec3 &inForward)
	{
		See(inEye, inForward);
		const Mesh::Part range = m_Culling.GetSeenRange(*World::Find("B")->Get<Room>(), *mesh);
		return std::pair(range.m_FirstIndex, range.m_NumIndices);
	};
	EXPECT_EQ(getRange({ 0, 1.6f, 1 }, cForward).second, 0u) << "Behind a closed door";
	Open("AB");
	EXPECT_EQ(getRange({ 0, 1.6f, 1 }, cForward), std::pair(box, box)) << "Through the doorway";
	EXPECT_EQ(getRange({ 0, 1.6f, 11 }, -cForward), std::pair(0u, 3 * box)) << "From within";
	EXPECT_EQ(getRange({ 0, 1.6f, 11 }, cForward).second, 0u) << "Behind the eye";
}

/// Also from rooms behind the camera, but not through closed doors
TEST_F(PortalCullingTest, LampsShineThroughOpenDoorways)
{
	Open("AB");
	See({ 0, 1.6f, 8 }, cForward);
	EXPECT_TRUE(m_Culling.IsLitFrom({ 0, 2, 1 }));
	EXPECT_FALSE(m_Culling.IsLitFrom({ 0, 2, 15 }));
	EXPECT_TRUE(m_Culling.IsLitFrom({ 0, 20, 1 }));
}
