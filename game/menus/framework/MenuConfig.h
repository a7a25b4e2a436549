#pragma once
#include "engine/picture/Texture.h"
#include "game/core/levels/LevelLoaderData.h"
#include "game/services/AchievementDefs.h"

/// Colours and names that several menus share
class MenuConfig
{
public:
	using Levels = LevelLoaderData::Levels;
	using LevelTypes = LevelLoaderData::LevelTypes;
	struct AchievementInfo { std::string_view m_Name; int m_Points = 0; };

	static constexpr Color m_RedMenuColor		{ 250 / 255.0f, 70 / 255.0f, 70 / 255.0f, 1 };				///< For usable buttons and failed missions
	static constexpr Color m_AlreadyBoughtColor	{ 80 / 255.0f, 1, 90 / 255.0f, 120 / 255.0f };
	static constexpr Color m_LightBlueColor		{ 160 / 255.0f, 210 / 255.0f, 230 / 255.0f, 1 };			///< For upgrades on sale, and some selected cards
	static constexpr Color m_MediumBlueColor	{ 50 / 255.0f, 200 / 255.0f, 1, 1 };						///< For cards that are selected with an animation
	static constexpr Color m_OrangeColor		{ 200 / 255.0f, 100 / 255.0f, 60 / 255.0f, 1 };				///< Background of an upgrade that was clicked

	static bool			IsGameLevelSurvival(Levels inLevel)				{ return LevelLoaderData::GetLevelType(inLevel) == LevelTypes::Survive; }
	static bool			IsGameLevelDaily(Levels inLevel)					{ return LevelLoaderData::GetLevelType(inLevel) == LevelTypes::Daily; }
	static bool			IsGameLevelBiohazard(Levels inLevel)				{ return LevelLoaderData::GetLevelType(inLevel) == LevelTypes::BioHazard; }

	static std::string	GetMapNameFromID(Levels inLevel);					///< Returns an empty text for a level without a name
	static Res<Texture>	FindPicture(Levels inLevel);						///< Returns the level's picture from content/Menus/Levels, or null
	static AchievementInfo GetAchievementInfoFromID(AchievementDefs::ID inAchievement);	///< Returns an empty name and 0 points if the achievement has none
};
