#include "game/enemies/GroupManager.h"
#include "game/range/Target.h"
#include "tests/WorldTest.h"

using Type = Destruction::DamageType;

struct RangeTest : WorldTest
{
	Target &			MakeFigure(const char *inValues)
	{
		Scene(Text("<use template=\"Range/TinFigure\" ", inValues, "/>"));
		Run(0.3);															// Nothing hurts what has just come
		return *World::FindFirst<Target>();
	}
};

TEST_F(RangeTest, AFigureFallsAndStandsUpAgain)
{
	Target &figure = MakeFigure("health=\"100\" shield=\"60\"");
	EXPECT_TRUE(figure.m_Shield->IsActive());
	Destruction::DoDamage(*figure.GetHeadTransform(), 30, Type::Shot);		// Three times as much
	EXPECT_TRUE(figure.GetHP() == 70 && !figure.m_Shield->IsActive());
	Destruction::DoDamage(*figure.GetChestTransform(), 80, Type::Explosion);
	Run(1);
	EXPECT_TRUE(!figure.IsActive() && figure.m_Figure->GetUp().y < 0.1f);
	Destruction::DoDamage(*figure.GetChestTransform(), 80, Type::Shot);
	Run(6);
	EXPECT_TRUE(figure.GetHP() == 100 && figure.m_Shield->IsActive() && figure.m_Figure->GetUp().y > 0.99f);
	Destruction::DoDamage(*figure.GetChestTransform(), 1000, Type::Script);
	Run(1);
	EXPECT_LT(figure.m_Figure->GetUp().y, 0.1f);
}
