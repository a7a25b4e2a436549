#pragma once
#include <filesystem>
#include <string>

/// Tells at little cost whether the kit must run again: it keeps a list of all sources, whose files must be older than the list
namespace MadeContent
{
	void			ListSources(const std::string &inMade, std::filesystem::file_time_type inBegun);	///< Later changes make the content old
	bool			IsOld(const std::string &inMade);
	void			WarnIfOld();											///< In one line, for programs that use out/kit
}
