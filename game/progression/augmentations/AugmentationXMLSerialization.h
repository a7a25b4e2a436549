#pragma once
#include "game/core/saves/Serialization.h"
#include "game/progression/augmentations/AugmentationDefs.h"

/// The augmentations as content/Data/augmentation.xml defines them
namespace AugmentationXMLSerialization
{
	struct Ability
	{
		XML_FIELD("value", float, Value);											///< A factor or a count
		XML_FIELD("info", std::string, Info);										///< {0} stands for the value in percent
	};

	struct AugmentationProperty
	{
		XML_FIELD("level", int32_t, Level);											///< Only for people who read the file: the order of the elements counts
		XML_FIELD("abilities/ability", std::vector<Ability>, Abilities);			///< In the order of the location's Ability...ID
	};

	struct Augmentation
	{
		XML_FIELD("name", std::string, Name);
		XML_FIELD("augmentationID", AugmentationDefs::Location, AugmentationID);
		XML_FIELD("augmentationLevel", int32_t, AugmentationLevel);
		XML_FIELD("properties/property", std::vector<AugmentationProperty>, Properties);	///< One for each level
		XML_FIELD("abilityIDs/abilityID", std::vector<std::string>, AbilityIDs);
	};

	struct AugmentationXMLList
	{
		static constexpr const char *cRootName = "augmentations";
		void			ClearAugmentations()										{ Augmentations.clear(); }

		XML_FIELD("augmentation", std::vector<Augmentation>, Augmentations);
	};
}
