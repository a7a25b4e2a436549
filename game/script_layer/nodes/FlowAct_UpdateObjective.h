#pragma once
#include "game/world/objectives/ObjectiveManager.h"

class FlowAct_UpdateObjective
{
public:
	enum class EHelper : uint8_t { Leave, ActivateFirst };					///< What happens to the markers of the objective

	static void			In(ObjectiveDefs::ObjectivesAll inObjectiveID, ObjectiveManager::ObjectiveState inState, EHelper inHelper)
	{
		ObjectiveManager::SetObjectiveState(int(inObjectiveID), inState);
		if (inHelper == EHelper::ActivateFirst) ObjectiveManager::ActiveFirstHelper(int(inObjectiveID));
	}
};
