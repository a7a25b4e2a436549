#include "game/core/components/LineRenderer2.h"
#include "tests/support/WorldTest.h"

using LineRenderer2Test = WorldTest;

TEST_F(LineRenderer2Test, VertexCountsAreClampedAndASinglePointWorks)
{
	LineRenderer2 &line = World::Create("Line").Add<LineRenderer2>();
	for (const auto &[asked, kept] : { std::pair(40000, 32767u), std::pair(-3, 0u), std::pair(1, 1u) })
	{
		line.SetVertexCount(asked);
		EXPECT_EQ(line.m_Points.size(), kept);
		EXPECT_EQ(line.m_Mesh->m_Positions.size(), 2 * kept);
	}
	line.SetWidth(2.0f, 4.0f);
	EXPECT_EQ(line.m_Points[0].width, 2);
	EXPECT_EQ(line.m_UVs[1].x, 0);

	line.SetVertexCount(3);
	line.SetWidth(2.0f, 4.0f);
	line.SetWidth(7, 9.0f);
	EXPECT_EQ(line.m_Points[1].width, 3);
}
