#pragma once
#include <cstdlib>
#include <string>
#include <string_view>

/// Texts that somebody has looked at and found right. Tests compare what happens now with them
namespace Approved
{
	inline constexpr const char *cHint = "if it should be so, APPROVE=1 writes the file anew, and git shows all that has changed";

	/// Such as tests/screens/Hud.txt
	inline std::string	GetFile(std::string_view inFolder, std::string_view inName)
	{
		return std::string(PROJECT_CONTENT "/../tests/").append(inFolder).append("/").append(inName).append(".txt");
	}
	/// With APPROVE=1 in the environment, the files are written anew instead
	inline bool			IsWriting()											{ return std::getenv("APPROVE") != nullptr; }
}
