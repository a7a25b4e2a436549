#pragma once
#include "engine/core/World.h"
#include <map>
#include <string>

/// Every field, place and switch of the world, by "/Path Class.Field"
struct LevelState : std::map<std::string, std::string>
{
	using Filter = std::function<bool (const Component &)>;

	static LevelState	Take(EInactive inInactive, const Filter &inFilter);
	/// A line for each thing that has changed, is gone or is new
	static std::string	Compare(const LevelState &inBefore, const LevelState &inAfter,
		const std::function<bool (const std::string &inA, const std::string &inB)> &inIsSame, const std::function<bool (const std::string &)> &inIsIgnored);
};
