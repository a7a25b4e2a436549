#pragma once
#include "engine/core/Field.h"

/// The names by which leaderboards are reported to the social platform
class ScoreDefs
{
public:
	CLASS_ENUM(ID,
		Error, survive01_v2, survive02_v2, survive03_v2, survive04_v2, survive05_v2, survive06_v2, survive07_v2, survive08_v2, survive09_v2, survive10_v2,
		biohazard01, biohazard02, biohazard03, biohazard04, biohazard05, biohazard06, biohazard07, biohazard08, biohazard09, biohazard10,
		survive01, survive02, survive03, survive04, survive05, survive06, survive07,
		survive01_n, survive02_n, survive03_n, survive04_n, survive05_n, survive06_n, survive07_n);
};

/// The best score on one leaderboard
struct Score
{
						Score() = default;
						Score(ScoreDefs::ID inLeaderboard, int64_t inValue)			: LeaderboardID(inLeaderboard), Value(inValue) { }

	FIELD(bool, IsSentToGC);
	FIELD(ScoreDefs::ID, LeaderboardID);
	FIELD(int64_t, Value);
};
