#pragma once
#include "game/core/saves/Serialization.h"
#include "game/progression/augmentations/AugmentationDefs.h"

/// The augmentations of content/Data/augmentation.xml, with the level that the player has reached in each
namespace AugmentationXMLSerialization
{
	struct Ability
	{
		XML_FIELD("value", float, Value);											///< A factor or a probability
		XML_FIELD("info", std::string, Info);										///< {0} stands for the value in percent
	};

	struct AugmentationProperty
	{
		XML_FIELD("level", int32_t, Level);											///< The game ignores this number, and uses the order of the elements
		XML_FIELD("abilities/ability", std::vector<Ability>, Abilities);			///< In the order of AbilityIDs below
	};

	struct Augmentation
	{
		XML_FIELD("name", std::string, Name);
		XML_FIELD("augmentationID", AugmentationDefs::Location, AugmentationID);
		XML_FIELD("augmentationLevel", int32_t, AugmentationLevel);
		XML_FIELD("properties/property", std::vector<AugmentationProperty>, Properties);	///< The abilities at each level, lowest level first
		XML_FIELD("abilityIDs/abilityID", std::vector<std::string>, AbilityIDs);
	};

	struct AugmentationXMLList
	{
		static constexpr const char *cRootName = "augmentations";
		void			ClearAugmentations()										{ Augmentations.clear(); }

		XML_FIELD("augmentation", std::vector<Augmentation>, Augmentations);
	};
}
