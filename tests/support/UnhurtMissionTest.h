#pragma once
#include "tests/support/MissionPlayTest.h"

/// A mission in which enemies only scratch the pilot. A chance death would begin the mission anew under a script that is half played.
/// Hits still count against achievements, and LevelTest::KillPlayer still kills
struct UnhurtMissionTest : MissionPlayTest
{
	using				MissionPlayTest::MissionPlayTest;

	void				SetUp() override
	{
		MissionPlayTest::SetUp();
		ASSERT_EQ(Play("set Player Destruction.m_DamageMultiplier = 0.01"), "");
	}
};
