#include "engine/harness/Rehearsal.h"
#include "game/enemies/spawning/ZombieEmitter.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSCamera.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include "tests/levels/LevelNames.h"
#include "tests/support/WorldTest.h"

struct ArrivalsTest : WorldTest, testing::WithParamInterface<std::string>
{
	/// Whoever attacks at once, on his feet or crawling, comes from somewhere. The others lie there, or stand in a scene
	static bool SendsAttackers(const ZombieEmitter &inEmitter)
	{
		return inEmitter.m_AttackAfterSpawn && !HumanDefs::IsDeadState(inEmitter.m_StateAfterSpawn);
	}
};

/// He fights at the very place where they come from, and looks all around
TEST_P(ArrivalsTest, NobodyAppearsAtThePlayersElbow)
{
	static constexpr float cElbow = 2.5f;									// Metres
	Rehearsal level(GetParam());
	fp_FPSPlayer &player = *PlayerStatus::m_Player;
	for (ZombieEmitter *emitter : World::FindAll<ZombieEmitter>(EInactive::Include))
		for (const float yaw : { 0.0f, 90.0f, 180.0f, 270.0f })
		{
			if (!SendsAttackers(*emitter) || !emitter->CanEmit()) continue;
			player.GetObject().SetPosition(emitter->GetObject().GetPosition());
			player.Camera->SetAngle(yaw, 0);
			World::Frame(0.02);
			emitter->DoOneShot();
			SceneObject &enemy = *emitter->GetEmittedObjects().back();
			EXPECT_GT(GetDistance(enemy.GetPosition(), player.GetObject().GetPosition()), cElbow) << emitter->GetObject().GetPath();
			World::Destroy(enemy);
		}
}

INSTANTIATE_TEST_SUITE_P(Levels, ArrivalsTest, testing::ValuesIn(GetLevelNames({ LevelLoaderData::LevelTypes::Story, LevelLoaderData::LevelTypes::Daily })),
	[](const auto &inInfo) { return inInfo.param; });
