#include "tests/engine/core/Probe.h"
#include <stdexcept>

struct EventTest : ProbeTest { };

TEST_F(EventTest, RaiseCallsOnlyListenersThatExistedWhenItBegan)
{
	Probe &a = New("A"), &b = New("B");
	World::Frame(0); Take();
	Event<void (int)> event;
	Listener *second = nullptr;
	auto say = [](const char *inText) { return [inText](int) { Probe::sSaid.push_back(inText); }; };
	event.Add(&a, [&](int inDepth)
	{
		Probe::sSaid.push_back("1");
		event.Remove(second);
		event.Add(&a, say("new"));
		if (inDepth > 0) event.Raise(0);
		throw std::runtime_error("e");
	});
	second = event.Add(&a, say("2"));
	event.Add(&b, say("3")); event.Add(&b, say("3"));
	event.Add(&b, say("4"), ELasts::WhileEnabled);
	event.Raise(1);
	EXPECT_EQ(Take(), (Said{ "1", "1", "3", "3", "4", "new", "3", "3", "4" }));
	EXPECT_EQ(TakeErrors(), (Said{ "/A Probe, listener: e", "/A Probe, listener: e" }));
	b.SetEnabled(false);
	World::Destroy(a.GetObject());
	World::Frame(0); Take();
	event.Raise(0);
	EXPECT_EQ(Take(), (Said{ "3", "3" }));
}

struct Counter : Component { void Count() { ++m_Count; } void Other() { m_Count += 10; } int m_Count = 0; };
COMPONENT(Counter);

TEST_F(EventTest, RemoveTakesTheNewestOfEqualListeners)
{
	Counter &a = World::Create("A").Add<Counter>();
	Event<void ()> event;
	event.Add(&a, &Counter::Count); event.Add(&a, &Counter::Other); event.Add(&a, &Counter::Count);
	event.Remove(&a, &Counter::Count);
	event.Raise();
	EXPECT_EQ(a.m_Count, 11);
	event.Remove(&a, &Counter::Count); event.Remove(&a, &Counter::Count);
	event.Raise();
	EXPECT_EQ(a.m_Count, 21);
}

TEST_F(EventTest, AllListenersAreAskedEvenAfterAVeto)
{
	Probe &a = New("A");
	Event<bool (int)> veto;
	EXPECT_TRUE(veto.Raise(0));
	int asked = 0;
	for (int i = 0; i < 3; ++i) veto.Add(&a, [&asked, i](int inNo) { ++asked; return i != inNo; });
	EXPECT_FALSE(veto.Raise(0));
	EXPECT_TRUE(veto.Raise(7));
	EXPECT_EQ(asked, 6);
}

struct Louder : Probe { void Shout() { Say("shouts"); } };
COMPONENT(Louder, .m_Operations = { OPERATION(Louder, Shout) });

TEST_F(EventTest, AComponentTakesTheMessagesOfItsBaseClass)
{
	SceneObject &a = World::Create("A");
	a.Add<Louder>();
	EXPECT_TRUE(World::Send(a, "Shout"));
	EXPECT_TRUE(World::SendValue(a, "Hear", std::string("x")));
	EXPECT_EQ(Take({ "shouts", "x" }), (Said{ "A shouts", "A hears x" }));
}

TEST_F(EventTest, AnEventMayBeDestroyedWhileItIsRaised)
{
	auto event = std::make_unique<Event<void ()>>();
	int heard = 0;
	event->Add(nullptr, [&]()
	{
		if (++heard == 1) event->Raise();
		event.reset();
	});
	event->Add(nullptr, [&]() { heard += 10; });
	event->Raise();
	EXPECT_EQ(heard, 2);
}

TEST_F(EventTest, AListenersDestructorMayUseEvents)
{
	struct Last
	{
		std::function<void ()>	m_Do;
								~Last()						{ m_Do(); }
	};
	Probe &a = New("A");
	Event<void ()> event, other;
	int heard = 0;
	other.Add(&a, [&]() { heard += 10; }, ELasts::WhileEnabled);
	event.Add(&a, [last = std::make_shared<Last>([&]() { other.Raise(); event.Add(&a, [&]() { ++heard; }); })]() { }, ELasts::WhileEnabled);
	event.Add(&a, [&]() { ++heard; });
	a.SetEnabled(false);
	event.Raise();
	EXPECT_EQ(heard, 2);
}

TEST_F(EventTest, MessagesReachActiveObjectsAndFaultsAreLogged)
{
	Scene(R"(<object name="A"><Probe/><Probe enabled="false"/><object name="B"><Probe/></object><object name="Off" active="false"><Probe/></object></object><object name="E"/>)");
	Take();
	Probe::sDo["A hears y"] = [](Probe &inA) { if (inA.IsEnabled()) New("Late", &inA.GetObject()); };
	World::SendValue(*World::Find("A"), "Hear", std::string("x"));
	World::SendValue(*World::Find("A"), "Hear", std::string("y"), EReach::AllBelow, EReceiver::Required);
	EXPECT_EQ(Take({ "x", "y" }), (Said{ "A hears x", "A hears x", "A hears y", "A hears y", "B hears y" }));
	World::SendValue(*World::Find("E"), "Hear", std::string("x"), EReach::Object, EReceiver::Required);
	World::SendValue(*World::Find("B"), "Hear", 5);
	Probe::sDo["B hears z"] = [](Probe &) { throw std::runtime_error("e"); };
	EXPECT_TRUE(World::SendValue(*World::Find("B"), "Hear", std::string("z"), EReach::Object, EReceiver::Required));
	EXPECT_EQ(TakeErrors(), (Said{ "/E: nobody takes the message \"Hear\"", "/A/B Probe.Hear takes another kind of value than it was sent",
		"/A/B Probe, message: e" }));
}
