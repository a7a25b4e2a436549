#pragma once
#include <filesystem>
#include <string>

/// Finds out quickly whether the kit's sources have changed since its last run. Each run writes a list of all sources, and the list's date is the time at which
/// this run began
namespace MadeContent
{
	void			ListSources(const std::string &inMade, std::filesystem::file_time_type inBegun);	///< inBegun: when the run began
	bool			IsOld(const std::string &inMade);
	void			WarnIfOld();											///< Prints a warning if a source has changed since the kit's last run
}
