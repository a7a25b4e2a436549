#pragma once
#include <string>
#include <string_view>
#include <vector>

/// Turns recipes of one kind into ordinary files, which anybody may replace by others: content/Models/Crate.model gives out/kit/Models/Crate.glb.
/// Each recipe is made in a process with one thread; nothing lasts from one to the next.
/// In the maker's .cpp: static const bool sIsAdded = AddMaker({ "model", "tools/kit/models", &Make });
struct Maker
{
	const char *		m_Ending;											///< Of the recipes
	const char *		m_Code;												///< Folders of its code, parted by spaces: all is made anew when a file there changes
	void				(*m_Make)(const std::string &inRecipe, const std::string &inTo);	///< inTo is the new file without its ending; further ones are called inTo + ".more.png". Throws what is wrong
	int					m_Order = 0;										///< Lower ones begin first: what takes long
};

bool					AddMaker(const Maker &inMaker);

/// While something is made: it must be made anew when this file changes, too
void					AddSource(const std::string &inFile);
