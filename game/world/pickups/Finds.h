#pragma once
#include "game/core/saves/StatisticData.h"

// What all pickups do with what the player has found

StatisticData &	GetMissionStatistic();										///< Throws in a scene without a player
void			ShowPickUpMessage(const std::string &inText);
void			GiveMoney(int32_t inAmount);								///< And tells him so
