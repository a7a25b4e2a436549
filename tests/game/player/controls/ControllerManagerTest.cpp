#include "game/player/PlayerIncomingDamage.h"
#include "game/presentation/CameraProfileBase.h"
#include "tests/support/DeviceTest.h"

using Group = ControllerManager::Group;
using ControllerManagerTest = DeviceTest;

TEST_F(ControllerManagerTest, NobodyGivesTheControlsBackForAnother)
{
	Level("<object name='Mine'><MessageRecorder/></object><object name='Scene'><CameraCutScene/></object>");
	Component &mine = Get<MessageRecorder>("/Mine");
	ControllerManager::TakeControls(mine, Group::Moving);
	ControllerManager::TakeControls(mine, Group::Moving);
	Get<CameraCutScene>("/Scene").ActivateProfile();
	ControllerManager::ReleaseControls(mine);
	ControllerManager::SetMovingEnabled(true);
	EXPECT_FALSE(ControllerManager::MovingEnabled()) << "the cut-scene runs";

	Hurt(1000);
	Get<CameraCutScene>("/Scene").DeactivateProfile();
	EXPECT_TRUE(ControllerManager::LookingEnabled());
	EXPECT_FALSE(ControllerManager::MovingEnabled()) << "he is dead";

	ControllerManager::SetShootingEnabled(false);
	Player().GetObject().Need<PlayerIncomingDamage>().Revive();
	Run(0.6);
	EXPECT_TRUE(ControllerManager::MovingEnabled());
	EXPECT_FALSE(ControllerManager::ShootingEnabled()) << "the mission has switched it off";
	EXPECT_FALSE(ControllerManager::InterractionEnabled()) << "nothing is being kicked";
}

TEST_F(ControllerManagerTest, AHoldEndsWithItsHolder)
{
	Level("<object name='Hidden'><MessageRecorder/></object><object name='Gone'><MessageRecorder/></object>");
	ControllerManager::TakeControls(Get<MessageRecorder>("/Hidden"), Group::Moving);
	ControllerManager::TakeControls(Get<MessageRecorder>("/Gone"), Group::Looking);
	World::Find("/Hidden")->SetActive(false);
	World::Destroy(*World::Find("/Gone"));
	Run(0.04);
	EXPECT_TRUE(ControllerManager::MovingEnabled());
	EXPECT_TRUE(ControllerManager::LookingEnabled());
}
