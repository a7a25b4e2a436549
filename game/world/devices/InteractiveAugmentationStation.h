#pragma once
#include "engine/core/Component.h"

/// A chamber that raises an augmentation, once in each cycle of the campaign
class InteractiveAugmentationStation : public Component
{
public:
	CLASS_ENUM(AugmentationChamberID, ERROR, Chamber01, Chamber02, Chamber03, Chamber04, Chamber05, Chamber06, Chamber07, Chamber08, Chamber09);

	static std::vector<std::string> GetAllPossibleKeys();
	static void			ResetAllStations();
	void				StoreUsed()													{ }
};
