#include "engine/picture/Renderer.h"
#include "tests/support/WorldTest.h"

using TransparentObjectTest = WorldTest;

TEST_F(TransparentObjectTest, EachMaterialFadesOutAndBackToItsOwnAlpha)
{
	Write("Pane.xml", "<material m_Blend='Alpha' _Color='1 1 1 0.8'/>");
	Scene("<object name='Wall'><MeshRenderer m_Materials='Materials/Default, Pane'/><TransparentObject/></object>");
	SceneObject &wall = *World::Find("Wall");
	auto getAlpha = [&wall](int inPart) { return wall.Need<Renderer>().GetMaterial(inPart)->GetColor(Material::cColor).a; };
	EXPECT_EQ(wall.Need<Renderer>().GetMaterial()->m_Blend, EBlend::Alpha);
	World::Send(wall, "SetTransparent");
	struct Moment { double m_After; float m_Solid, m_Pane; };
	for (const Moment &moment : { Moment{ 0.25, 0.75f, 0.65f }, Moment{ 0.25, 0.5f, 0.5f }, Moment{ 0.5, 0.75f, 0.65f }, Moment{ 1, 1, 0.8f } })
	{
		Run(moment.m_After, 0.01);
		EXPECT_NEAR(getAlpha(0), moment.m_Solid, 0.02f);
		EXPECT_NEAR(getAlpha(1), moment.m_Pane, 0.02f);
	}
}
