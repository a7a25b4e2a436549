#include "engine/sound/SoundDevice.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include "game/weapons/surfaces/Footsteps.h"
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
	EXPECT_NEAR(way / float(numSteps), 2, 0.5f);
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

struct RoomStepsTest : WorldTest { };

TEST_F(RoomStepsTest, EachRoomHasItsOwnSteps)
{
	Scene("<object name='Wet'><Room/><Footsteps m_Clips='Sounds/Steps/Wet'/></object><object name='Grate' at='20 0 0'><Room/><Footsteps m_Clips='Sounds/Steps/Grate'/></object>"
		"<object name='Plain' at='40 0 0'><Room/></object>");
	const Footsteps::Clips elsewhere = { Resources::Load<AudioClip>("Sounds/Steps/Metal") };
	for (const auto &[x, steps] : { std::pair(0.0f, "Wet"), { 20.0f, "Grate" }, { 40.0f, "Metal" }, { 60.0f, "Metal" } })
		EXPECT_EQ(Footsteps::GetAt({ x, 0.5f, 0 }, elsewhere).at(0), Resources::Load<AudioClip>(Text("Sounds/Steps/", steps))) << "at x " << x;
}
