#pragma once
#include "game/script_layer/MissionGraph.h"

/// Sends a supply case to who runs out of rounds, and a new one each time. Many halls stay locked until he has shot whatever is in there
class SuppliesGraph final : public MissionGraph
{
	FIELD(ObjectList, Cases);												///< Copies of them are sent, and only to the room that he is in
	FIELD(int, FewRounds, 40);												///< In both weapons together. A chainsaw doesn't count: it reaches no turret
	FIELD(std::string, Message);

	void				Wire() override;
	bool				IsShortOfRounds() const;
	void				SendCase();

	Object				m_Sent;												///< The last one, until he has taken it
};
