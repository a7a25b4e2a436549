#include "tests/support/GraphTest.h"

struct IsolationTest : GraphTest { };

TEST_F(IsolationTest, AWingHasItsAmmunitionAndItsEnemiesOnlyOnceItIsOpen)
{
	Level("<object name='Gate'><MessageNotingGraph/></object><object name='Door'/><object name='Ammo'/><object name='Spawn'/>"
		"<object name='Release'><Script_Isolation_Release_Component Seconds='2' Line='One' Gate='/Gate' Door='/Door' Places='/Spawn, /Ammo'/></object>");
	Run(1.8);
	EXPECT_FALSE(At("Ammo").IsActive());
	EXPECT_FALSE(At("Spawn").IsActive());
	EXPECT_EQ(TakeNotes(), "");
	Run(0.5);
	EXPECT_TRUE(At("Ammo").IsActive());
	EXPECT_TRUE(At("Spawn").IsActive());
	EXPECT_NE(TakeNotes(), "");
}
