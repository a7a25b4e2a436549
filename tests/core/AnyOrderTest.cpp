#include "engine/core/Random.h"
#include "tests/WorldTest.h"
#include <stdexcept>

// Components that do anything anywhere: in each of their steps, in tasks, listeners, messages and in what ends with a task.
// Whatever they do, each one's life keeps its order, and the address sanitizer finds nothing (cmake -DSANITIZE=ON)

class Restless : public Component
{
public:
	FIELD(Ref<Restless>, m_Other);
	FIELD(std::vector<Ref<SceneObject>>, m_Known);

					Restless()								{ ++sNumLiving; }
					~Restless() override					{ --sNumLiving; if (m_IsCreated) EXPECT_TRUE(m_IsOver); }
	void			Hear(int)								{ EXPECT_TRUE(GetObject().IsActive()); Act(); }
	void			Listen(int)								{ Act(); }
	Task			Wander();

	static void		Act();									///< A few random deeds, unless enough are being done already
	static inline int sNumLiving = 0;
	static inline Event<void (int)> sNews;

	std::unique_ptr<Event<bool ()>> m_Asked{ new Event<bool ()> };

private:
	struct LastDeed { ~LastDeed() { try { Act(); } catch (...) { } } };

	static void		ActOnce();
	void			Step()									{ EXPECT_TRUE(IsLive() && m_IsStarted); Act(); }

	void			OnCreated() override					{ EXPECT_FALSE(m_IsCreated); m_IsCreated = true; EXPECT_TRUE(GetObject().IsActive()); Act(); }
	void			OnEnabled() override					{ EXPECT_TRUE(m_IsCreated && !m_IsOn && !m_IsOver); m_IsOn = true; Act(); }
	void			OnFirstRun() override					{ EXPECT_TRUE(IsLive() && !m_IsStarted); m_IsStarted = true; Act(); }
	void			OnPhysicsStep() override				{ EXPECT_FALSE(GetObject().IsDoomed()); Step(); }
	void			OnFrame() override						{ Step(); }
	void			OnLate() override						{ Step(); }
	void			OnGui() override						{ Step(); }
	void			OnDisabled() override					{ EXPECT_TRUE(m_IsOn); m_IsOn = false; Act(); }
	void			OnDestroyed() override					{ EXPECT_TRUE(m_IsCreated && !m_IsOn && !m_IsOver); LastDeed(); m_IsOver = true; }

	TaskID			m_Task;
	bool			m_IsCreated = false, m_IsOn = false, m_IsStarted = false, m_IsOver = false;
};
COMPONENT(Restless, .m_Operations = { OPERATION(Restless, Hear), OPERATION(Restless, Wander) });

class RestlessLate : public Restless { };
COMPONENT(RestlessLate, .m_Priority = 5);

static int sDepth = 0;

void Restless::Act()
{
	if (sDepth >= 3 || Random::Range(0, 3) > 0) return;
	++sDepth;
	struct Done { ~Done() { --sDepth; } } done;
	for (int left = Random::Range(1, 4); left > 0; --left) ActOnce();
	if (Random::Range(0, 40) == 0 && std::uncaught_exceptions() == 0) throw std::runtime_error("enough");
}

Task Restless::Wander()
{
	LastDeed deed;
	for (int left = Random::Range(1, 5); left > 0; --left)
	{
		std::vector<Restless *> all;
		World::FindAll(all, true);
		switch (Random::Range(0, 7))
		{
		case 0: co_await NextFrame(); break;
		case 1: co_await EndOfFrame(); break;
		case 2: co_await NextPhysicsStep(); break;
		case 3: co_await Seconds(Random::Range(0.0f, 0.1f)); break;
		case 4: co_await Random::Pick(all)->Wander(); break;
		case 5: co_await Random::Pick(all)->m_Task; break;
		default: break;
		}
		Act();
	}
}

void Restless::ActOnce()
{
	std::vector<Restless *> all;
	World::FindAll(all, true);
	if (all.empty())
	{
		World::Create("Again").Add<Restless>();
		return;
	}
	Restless &one = *Random::Pick(all), &other = *Random::Pick(all);
	SceneObject &object = one.GetObject();
	const bool isCrowded = all.size() > 40;
	switch (Random::Range(0, 25))
	{
	case 0: case 1: if (!isCrowded) World::Create("Made", Random::Range(0, 2) == 0? &object : nullptr).Add<Restless>(); break;
	case 2: if (!isCrowded) object.Add<RestlessLate>(); break;
	case 3: if (!isCrowded) World::Copy(object, Random::Range(0, 2) == 0? &other.GetObject() : nullptr); break;
	case 4: if (!isCrowded) World::Copy(*Resources::Load<Template>("Restless"), &object); break;
	case 5: case 6: object.SetActive(!object.IsSwitchedOn()); break;
	case 7: case 8: one.SetEnabled(!one.IsEnabled()); break;
	case 9: case 10: object.SetParent(Random::Range(0, 3) == 0? nullptr : &other.GetObject()); break;
	case 11: World::Destroy(object); break;
	case 12: World::Destroy(one); break;
	case 13: World::Destroy(object, Random::Range(0.0f, 0.1f)); break;
	case 14: case 15: if (object.IsActive()) one.m_Task.Start(&one, other.Wander()); break;
	case 16: one.m_Task.Stop(); break;
	case 17: StopTasks(&one); break;
	case 18: World::SendValue(object, "Hear", 1, EReach::AllBelow); break;
	case 19: World::Send(object, "Wander"); break;
	case 20: sNews.Add(&one, &Restless::Listen, Random::Range(0, 2) == 0? ELasts::WithOwner : ELasts::WhileEnabled); break;
	case 21: sNews.Raise(1); break;
	case 22: other.m_Asked->Add(&one, [deed = std::make_shared<LastDeed>()]() { Act(); return true; }); break;
	case 23: if (Random::Range(0, 2) == 0) one.m_Asked->Raise(); else one.m_Asked.reset(new Event<bool ()>); break;
	case 24:
		if (Random::Range(0, 10) == 0) World::LoadScene("Restless", Random::Range(0, 2) == 0? ELoad::Single : ELoad::Additive);
		if (Random::Range(0, 4) == 0) object.SetSurvivesLoads();
		one.m_Other = &other;
		one.m_Known = { &object, &other.GetObject() };
		break;
	}
}

struct AnyOrderTest : WorldTest { };

TEST_F(AnyOrderTest, NothingBreaksWhateverIsDoneWhere)
{
	Write("Restless.xml", R"(<template><object name="Kit"><Restless/><object name="In"><Restless m_Other=".."/><RestlessLate enabled="false"/></object></object></template>)");
	Write("Scenes/Restless.xml", R"(<scene><object name="A"><Restless/><RestlessLate/></object><object name="Off" active="false"><Restless/></object><use template="Restless"/></scene>)");
	static int sSeed = 0;										// --gtest_repeat goes on with the next ones
	for (const int end = sSeed + 20; sSeed < end && !HasFailure(); ++sSeed)
	{
		SCOPED_TRACE(sSeed);
		Random::Seed(sSeed);
		World::LoadScene("Restless");
		for (int frame = 0; frame < 60; ++frame) World::Frame(Random::Range(0.0f, 0.05f));
		World::Restart();
		m_Log->Clear();											// Some of its deeds throw, some are refused
	}
}
