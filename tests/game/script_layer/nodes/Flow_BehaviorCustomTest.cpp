#include "tests/support/GraphTest.h"

using Flow_BehaviorCustomTest = GraphTest;

TEST_F(Flow_BehaviorCustomTest, EachMessageCountsAgainstTheLimitUntilZeroRemovesIt)
{
	Level("<object name='Receiver'><Flow_BehaviorCustom/></object>");
	Flow_BehaviorCustom &receiver = At("Receiver").Need<Flow_BehaviorCustom>();
	int numHeard = 0;
	receiver.OnMessageOn.Add(&receiver, [&numHeard](const auto &) { ++numHeard; });
	receiver.SetTimesToTrigger(2);
	for (const char *name : { "message_on", "MESSAGE_ON", "MESSAGE_ON" }) receiver.Send(name);
	EXPECT_EQ(numHeard, 1);
	receiver.SetTimesToTrigger(0);
	for (int i = 0; i < 5; ++i) receiver.Send("MESSAGE_ON");
	EXPECT_EQ(numHeard, 6);
}
