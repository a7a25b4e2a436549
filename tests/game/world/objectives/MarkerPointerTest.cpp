#include "game/perception/GroupManager.h"
#include "game/player/rig/fp_FPSCamera.h"
#include "game/world/objectives/ObjectiveHelper.h"
#include "tests/support/DeviceTest.h"
#include "tests/support/TestBrain.h"

struct MarkerPointerTest : DeviceTest { };

TEST_F(MarkerPointerTest, ItHidesNoFace)
{
	Level("<use template='Kit/ObjectiveMarker' name='Goal' at='0 0 6'/>");
	World::Find("Goal")->FindBelow("Helper")->Need<ObjectiveHelper>().SetEnabled(true);
	Run(0.1);
	const SceneObject &pointer = *World::Find("Goal")->FindBelow("Pointer");
	const Vec3 eyes = PlayerStatus::m_Player->Camera->GetObject().GetPosition(), behindIt = Lerp(eyes, pointer.GetPosition(), 1.5f);
	TestBrain &enemy = TestBrain::Make("Enemy", behindIt);
	GroupManager::Register(enemy, GroupManager::Side::Enemy, 0);
	struct Case { const char *m_Where; Vec3 m_Position; bool m_IsShown; };
	for (const Case &place : {
		Case{ "behind it", behindIt, false },
		Case{ "beside it", behindIt + Vec3{ 2, 0, 0 }, true },
		Case{ "nearer than it", Lerp(eyes, pointer.GetPosition(), 0.5f), true } })
	{
		enemy.GetObject().SetPosition(place.m_Position);
		Run(0.1);
		EXPECT_EQ(pointer.GetLocalScale().x > 0.5f, place.m_IsShown) << place.m_Where;
	}
}
