#include "engine/picture/Light.h"
#include "engine/picture/LightProbes.h"
#include "engine/picture/Room.h"
#include "tests/support/WorldTest.h"

struct RoomTintTest : WorldTest { };

TEST_F(RoomTintTest, TheLampTakesTheColourOfItsRoom)
{
	Scene("<object><Room/></object><object name='Shine'><Light/><RoomTint/></object>");
	const Res<LightProbes> probes = new LightProbes;
	std::fill_n(probes->m_Counts, 3, 1);
	probes->m_Probes = { { Vec3{ 1, 0.04f, 0.25f } } };
	Room::GetAll()[0]->m_Probes = probes;
	Run(5);
	const Color &color = World::Find("Shine")->Need<Light>().m_Color;
	EXPECT_NEAR(color.r, 1, 0.01f);
	EXPECT_NEAR(color.b, 0.75f, 0.01f);
	EXPECT_NEAR(color.g, 0.6f, 0.01f);
}
