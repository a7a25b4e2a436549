#pragma once
#include "game/script_layer/MissionGraph.h"

/// Sends a supply case when the player has few rounds left, since many halls stay locked until the player has shot all that is hostile in them
class SuppliesGraph final : public MissionGraph
{
	FIELD(ObjectList, Cases);												///< Supply cases whose copies are sent. Only a case in the player's room is used
	/// A case is sent below this number of rounds in both weapons together. A chainsaw doesn't count
	FIELD(int, FewRounds, 40);
	FIELD(std::string, Message);

	void				Wire() override;
	bool				IsShortOfRounds() const;
	void				SendCase();

	Object				m_Sent;												///< The last supply case that was sent. Null from 5 s after the player has taken it
};
