#pragma once
#include <string>
#include <vector>

/// What the program does with the words behind its name
namespace Launch
{
	int					Run(const std::vector<std::string> &inWords);		///< Returns the program's exit status
	void				Prepare(const std::string &inScene);				///< Makes up for the scenes before one that is opened by its name
}
