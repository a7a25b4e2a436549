#pragma once
#include "game/script_layer/MissionGraph.h"

/// Shuts doors behind the player and locks them. The levels derive steps with names of their own from this class
class LockDoorGraph : public MissionGraph
{
protected:
	FIELD(ObjectList, LockDoor);
	FIELD(ObjectList, BlockerOn);

	void Wire() override
	{
		On(MESSAGE_TRIGGER_ENTER, { Send(MESSAGE_OFF, LockDoor), Delay(0.5f).Then(Send(MESSAGE_DISABLE, LockDoor)), TurnOn(BlockerOn) });
	}
};
