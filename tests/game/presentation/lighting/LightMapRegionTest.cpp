#include "engine/light/BakedLight.h"
#include "game/presentation/lighting/LightMapRegion.h"
#include "tests/support/WorldTest.h"

struct LightMapRegionTest : WorldTest
{
	/// Makes a region with three versions of its light: from group A, from both groups, and from group B
	void SetUp() override
	{
		WorldTest::SetUp();
		Scene(R"(<object><LightGroup m_Name="A"/></object><object><LightGroup m_Name="B"/></object>
			<object name="Lamp"><Light m_Intensity="4"/><MeshRenderer/></object>
			<object><LightMapRegion>
				<m_LightGroups><group m_Name="A" m_Lights="/Lamp" m_Renderers="/Lamp"/><group m_Name="B"/></m_LightGroups>
				<m_LightMapVersionDefinitions>
					<version m_WantBlendThis="true" m_LightGroupCombination="0"/>
					<version m_WantBlendThis="true" m_LightGroupCombination="0, 1"/>
					<version m_LightGroupCombination="1"/>
				</m_LightMapVersionDefinitions>
			</LightMapRegion></object>)");
		m_Region = World::FindFirst<LightMapRegion>();
		m_Lamp = World::FindFirst<Light>();
	}

	LightMapRegion *	m_Region;
	Light *				m_Lamp;
};

TEST_F(LightMapRegionTest, AVersionSwitchesGroupsLampsAndRenderers)
{
	m_Region->SetWeight(0, 0.5f);
	EXPECT_EQ(m_Lamp->m_Intensity, 2);
	m_Region->SetVersion(2);
	EXPECT_EQ(BakedLight::GetWeight("A"), 0);
	EXPECT_EQ(BakedLight::GetWeight("B"), 1);
	EXPECT_FALSE(m_Lamp->IsEnabled());
	EXPECT_FALSE(World::FindFirst<Renderer>()->IsEnabled());
	m_Region->SetVersion(1);
	EXPECT_TRUE(m_Lamp->IsEnabled());
	EXPECT_EQ(m_Lamp->m_Intensity, 4);
	EXPECT_TRUE(World::FindFirst<Renderer>()->IsEnabled());
}

TEST_F(LightMapRegionTest, WeightsAddUpAndOutlastAVersion)
{
	m_Region->SetWeight(0, 0.5f);
	m_Region->SetVersion(2);
	m_Region->SetWeight(1, 0.25f);
	EXPECT_EQ(BakedLight::GetWeight("A"), 0.75f);
	EXPECT_EQ(BakedLight::GetWeight("B"), 0.25f);
	m_Region->SetWeight(1, -1);
	EXPECT_EQ(BakedLight::GetWeight("A"), 0.5f);
	EXPECT_FALSE(m_Lamp->IsEnabled());
	m_Region->SetWeight(2, 1);												// Version 2 has no m_WantBlendThis, so its weight doesn't change the baked light
	EXPECT_EQ(BakedLight::GetWeight("B"), 0);
}
