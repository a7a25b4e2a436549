#include "game/presentation/lighting/FlashManager.h"
#include "tests/support/WorldTest.h"

using FlashManagerTest = WorldTest;

TEST_F(FlashManagerTest, AFlashLightsFromItsSideAndFadesWithTheDistance)
{
	Scene("<object><FlashManager/><MeshRenderer m_Materials='Materials/Default'/></object>");
	Renderer &thing = *World::FindFirst<Renderer>();
	FlashManager::RegisterRenderer(thing);
	auto getRed = [&thing]() { return thing.GetMaterial()->GetColor(MaterialValue("_FlashSHAr")); };
	struct Case { Vec3 m_At; float m_Intensity, m_AlongX, m_AlongY; };
	static constexpr float cFull = 16.0f / 17;
	const Case cases[] = { { { 5, 0, 0 }, 1, 0.75f * cFull, 0 }, { { 11, 0, 0 }, 1, 0, 0 }, { { }, 2, 0, 2 * cFull }, { { 5, 0, 0 }, 0, 0, 0 } };
	for (const Case &c : cases)
	{
		FlashManager::ShowLight({ 1, 0, 0, 1 }, c.m_At, c.m_Intensity, 10);
		EXPECT_NEAR(getRed().r, c.m_AlongX, 0.001f) << c.m_At.x;
		EXPECT_NEAR(getRed().g, c.m_AlongY, 0.001f) << c.m_At.x;
	}
	FlashManager::UnregisterRenderer(thing);
	FlashManager::ShowLight({ }, { 1, 0, 0 }, 1, 10);
	EXPECT_EQ(getRed().r, 0);
}
