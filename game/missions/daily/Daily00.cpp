#include "game/script_layer/MissionGraph.h"

// "Boarding Bay": content/Scenes/Daily00.xml

class Script_DAY00_01_Start_Component final : public MissionGraph
{
	FIELD(ObjectList, LockDoor);
	FIELD(ObjectList, TurnOff);

	void Wire() override
	{
		On(MESSAGE_TRIGGER_ENTER, {
			Say("DAY00_001").Then(Say("DAY00_001.W")).Then({ Start(DAY00_P_Obj1, EHelper::Leave), Say("DAY00_002").Then(Say("DAY00_001.S")) }),
			MissionGraph::TurnOff(TurnOff),
			Send(MESSAGE_DISABLE, LockDoor) });
	}
};
COMPONENT(Script_DAY00_01_Start_Component);

/// When the first code has been entered, the next door is unlocked, and new zombies appear
class Script_DAY00_02_Codes_Component final : public MissionGraph
{
	FIELD(ObjectList, OpenDoor1);
	FIELD(ObjectList, TurnOnZombies);

	void Wire() override
	{
		const FlowStep open = { Say("DAY00_002.W"), Start(DAY00_P_Obj2, EHelper::Leave), Send(MESSAGE_ENABLE, OpenDoor1), TurnOn(TurnOnZombies) };
		On(MESSAGE_ONESHOT, { Finish(DAY00_P_Obj1), Say("DAY00_003").Then(open) });
	}
};
COMPONENT(Script_DAY00_02_Codes_Component);

/// When the second code has been entered, the next door is unlocked, and new zombies appear
class Script_DAY00_02a_Codes_Component final : public MissionGraph
{
	FIELD(ObjectList, TurnOnZombies);
	FIELD(ObjectList, OpenDoor2);

	void Wire() override
	{
		const FlowStep open = { Start(DAY00_P_Obj3, EHelper::Leave), Send(MESSAGE_ENABLE, OpenDoor2), TurnOn(TurnOnZombies) };
		On(MESSAGE_ONESHOT, { Finish(DAY00_P_Obj2), Say("DAY00_004").Then(Say("DAY00_003.W")).Then(open) });
	}
};
COMPONENT(Script_DAY00_02a_Codes_Component);

/// The player reaches the tower. The first one-shot message comes from the tower's terminal, the second from its keypad
class Script_DAY00_03_Exit_Component final : public MissionGraph
{
	bool ButtonPressed = true;												///< True until the first one-shot message

	void Wire() override
	{
		const FlowStep leave = { Delay(4).Then(FinishLevel(Levels::Congratulations)), GiveReward(Levels::Daily00) };
		const FlowStep launch = { Finish(DAY00_P_Obj4), Say("DAY00_005").Then(Say("DAY00_005.W")).Then(leave) };
		On(MESSAGE_TRIGGER_ENTER, { Say("DAY00_004.W").Then(Start(DAY00_P_Obj4, EHelper::Leave)), Finish(DAY00_P_Obj3) });
		On(MESSAGE_ONESHOT, If(ButtonPressed, Set(ButtonPressed, false), launch));
	}
};
COMPONENT(Script_DAY00_03_Exit_Component);

/// Shows an objective's first marker when the objective begins, since the mission's steps don't
class ObjectiveGuide final : public Component
{
	FIELD(std::vector<ObjectiveDefs::ObjectivesAll>, m_Objectives);

	void OnFirstRun() override
	{
		for (const ObjectiveDefs::ObjectivesAll id : m_Objectives)
			ObjectiveManager::RegisterForCallback(int(id), this, &ObjectiveGuide::OnStateChanged);
	}

	void OnStateChanged(ObjectiveManager::ObjectiveHolder &inObjective)
	{
		if (inObjective.State == ObjectiveManager::ObjectiveState::InProgress) ObjectiveManager::ActiveFirstHelper(inObjective.m_ObjectiveID);
	}
};
COMPONENT(ObjectiveGuide);
