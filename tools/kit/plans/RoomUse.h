#pragma once
#include "tools/kit/plans/SourceLine.h"

/// What a room is used for: changes of its style, and groups of things that belong together. content/Deck/Uses.txt explains the format
struct RoomUse
{
	enum class EPlace : uint8_t { Middle, Wall, Scatter, Trail };

	struct Group
	{
		EPlace			m_Place;
		std::vector<Options::Value> m_Variants;								///< Parts for a group, of which one is chosen
		Options			m_Options;
	};

	static const RoomUse &Find(const std::string &inName, const SourceLine &inLine);

	std::vector<Options> m_Looks;
	std::vector<Group>	m_Groups;
};
