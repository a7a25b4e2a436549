#pragma once

/// What the player can achieve
class AchievementDatabase
{
public:
	static void			MissionFinished()									{ }	///< Gives what was achieved in it: there is nothing to achieve yet
};
