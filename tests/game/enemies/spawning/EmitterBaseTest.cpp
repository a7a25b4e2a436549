#include "engine/physics/RigidBody.h"
#include "engine/picture/Renderer.h"
#include "game/enemies/spawning/EmitterBase.h"
#include "tests/support/WorldTest.h"

struct EmitterBaseTest : WorldTest
{
	EmitterBase &Make(std::string_view inFields)
	{
		Write("Ball.xml", R"(<template><object name="Ball"><RigidBody/><SphereCollider/></object></template>)");
		Scene(Text(R"(<object name="Emitter"><Emitter m_ObjectsToEmit="Ball" )", inFields, "/></object>"));
		return *World::FindFirst<EmitterBase>();
	}

	static size_t CountBalls() { return World::FindAll<RigidBody>().size(); }
};

TEST_F(EmitterBaseTest, ObservesItsLimitsOfNumberAndLifetime)
{
	struct Case { const char *m_Fields; int m_NumEmitted; size_t m_NumThere; };
	for (const Case &test : { Case{ "", 6, 6 }, { R"(m_MaxEmitted="2.5")", 3, 3 }, { R"(m_MaxAtOnce="2")", 2, 2 }, { R"(m_MaxAtOnce="0")", 0, 0 },
		{ R"(m_MaxAtOnce="3" m_ForceDestroyObject="true")", 6, 3 }, { R"(m_MaxAtOnce="0" m_ForceDestroyObject="true")", 6, 6 }, { R"(m_LifeTime="1")", 6, 2 } })
	{
		const EmitterBase &emitter = Make(test.m_Fields);
		Run(3.1);
		EXPECT_EQ(emitter.EmittedObjectsCount, test.m_NumEmitted) << test.m_Fields;
		EXPECT_EQ(CountBalls(), test.m_NumThere) << test.m_Fields;
	}
}

TEST_F(EmitterBaseTest, LifetimesAlsoRunOutWhileTheEmitterIsDisabled)
{
	EmitterBase &emitter = Make(R"(m_LifeTime="3" m_ForceDirection="2 0 0")");
	Run(0.4);
	emitter.SetEnabled(false);
	emitter.DoOneShot();
	ASSERT_EQ(CountBalls(), 2u);
	EXPECT_NEAR(emitter.GetEmittedObjects().back()->Need<RigidBody>().GetVelocity().x, 2, 0.01f);
	Run(2.5);
	EXPECT_EQ(CountBalls(), 2u);
	Run(2.5);
	EXPECT_EQ(CountBalls(), 0u);
}

TEST_F(EmitterBaseTest, MarkersOfSpawnersAreHiddenInTheGame)
{
	for (const char *spawner : { "Emitter m_ObjectsToEmit='Ball'", "RespawnerGame m_MaxEmitted='0'", "ZombieEmitterRespawner", "WakeUpZombie" })
	{
		Make("enabled='false'");
		Scene(Text("<object name='Marker'><MeshRenderer/><", spawner, "/></object>"));
		EXPECT_FALSE(World::Find("/Marker")->Need<Renderer>().IsEnabled()) << spawner;
	}
}

TEST_F(EmitterBaseTest, EmittedObjectsAreDestroyedWithTheEmitter)
{
	EmitterBase &emitter = Make("");
	Run(1);
	World::Destroy(emitter.GetObject());
	Run(0.04);
	EXPECT_EQ(CountBalls(), 0u);
}
