#include "game/enemies/boss/BossTaunts.h"

COMPONENT(BossTaunts);

bool BossTaunts::IsNew(const std::string &inLine) const { return std::ranges::count(m_Said, inLine) == 0; }

void BossTaunts::Note(const std::string &inLine)
{
	m_Said.push_back(inLine);
	if (std::ranges::all_of(m_Lines, [this](const std::string &inOther) { return !IsNew(inOther); })) m_Said = { inLine };
}
