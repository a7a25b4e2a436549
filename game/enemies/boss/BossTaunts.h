#pragma once
#include "engine/core/SceneObject.h"

/// What the boss says in his fight. He repeats no line before he has said all the others
class BossTaunts final : public Component
{
public:
	FIELD(std::vector<std::string>, m_Lines);								///< All that he may say, by their IDs in the speech table

	bool				IsNew(const std::string &inLine) const;
	void				Note(const std::string &inLine);					///< Call it when he says one

private:
	std::vector<std::string> m_Said;
};
