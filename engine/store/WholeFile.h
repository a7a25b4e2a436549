#pragma once
#include <string>
#include <string_view>

/// Small files that must never be found half written
namespace WholeFile
{
	void				Write(const std::string &inPath, std::string_view inBytes);	///< Leaves the old file or the new one. Throws the reason when it fails
	std::string			Read(const std::string &inPath);					///< Empty when there is no such file. Throws when it can't be read
	std::string			SetAside(const std::string &inPath);				///< Renames it PATH.damaged, numbered when that is taken. Gives its name, or throws
	bool				IsPlainName(std::string_view inName);				///< False when, as part of a file's name, it could lead into another folder
}
