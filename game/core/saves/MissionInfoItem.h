#pragma once
#include "game/core/levels/LevelLoaderData.h"
#include "game/core/saves/Serialization.h"

struct MissionInfoItem
{
						MissionInfoItem() = default;
	explicit			MissionInfoItem(LevelLoaderData::Levels inMission)			: m_MissionID(inMission) { }

	XML_FIELD("missionID", LevelLoaderData::Levels, m_MissionID);
	XML_FIELD("finishedStatus", bool, m_FinishedStatus);
};
