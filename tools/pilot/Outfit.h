#pragma once
#include "engine/harness/Rehearsal.h"
#include "game/core/settings/DifficultyDefs.h"
#include "game/player/PlayerStatus.h"
#include "tools/pilot/Habits.h"
#include <optional>

/// What a player would own by the time he enters a level. It is written into the empty save slot before the scene is loaded
struct Outfit
{
	/// Without a name of its own it takes the one in the script's line "outfit NAME"
	Rehearsal::Settings	AddTo(Rehearsal::Settings inSettings, std::string_view inScript = { }) const;
	void				Apply() const;										///< Throws what is wrong in its file

	std::string			m_Name;												///< Of a file in content/Rehearsals/Outfits
	std::optional<PlayerStatus::PlayerCharacter> m_Character;				///< These two override the file
	std::optional<DifficultyDefs::Difficulty> m_Difficulty;
	std::vector<EHabit>	m_Habits;											///< Only the options of the game count here
};
