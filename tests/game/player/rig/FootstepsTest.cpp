#include "engine/sound/SoundDevice.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include "tests/support/LevelTest.h"

struct FootstepsTest : LevelTest { };

TEST_F(FootstepsTest, OneEveryTwoMetres)
{
	int numSteps = 0;
	SoundDevice::sOnBegun = [&numSteps](const AudioClip &inClip) { numSteps += inClip.m_File.find("Steps") != std::string::npos; };
	const SceneObject &player = PlayerStatus::m_Player->GetObject();
	Play("wait 1");
	EXPECT_EQ(numSteps, 0);
	const Vec3 from = player.GetPosition();
	Play("hold Vertical 1 for 3 \n wait 1");
	SoundDevice::sOnBegun = nullptr;
	const float way = GetDistance(from, player.GetPosition());
	EXPECT_GT(way, 5);
	EXPECT_NEAR(numSteps, way / 2, 1);
}

TEST_F(FootstepsTest, NoneInTheAir)
{
	Play("wait 1");
	int numSteps = 0;
	SoundDevice::sOnBegun = [&numSteps](const AudioClip &inClip) { numSteps += inClip.m_File.find("Steps") != std::string::npos; };
	Play("set /Player at = 0 25 0 \n wait 1.5");
	SoundDevice::sOnBegun = nullptr;
	EXPECT_GT(PlayerStatus::m_Player->GetObject().GetPosition().y, 2);
	EXPECT_EQ(numSteps, 0);
}
