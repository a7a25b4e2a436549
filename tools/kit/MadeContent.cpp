#include "tools/kit/MadeContent.h"
#include <cstdio>
#include <fstream>
#include <set>

namespace fs = std::filesystem;

static std::string GetList(const std::string &inMade) { return inMade + "/Sources.txt"; }

void MadeContent::ListSources(const std::string &inMade, fs::file_time_type inBegun)
{
	std::set<std::string> sources;
	std::error_code ignored;
	for (const fs::directory_entry &entry : fs::recursive_directory_iterator(inMade, ignored))
	{
		if (entry.path().extension() != ".made") continue;
		std::ifstream made(entry.path());
		for (std::string mark, source; made >> mark && std::getline(made >> std::ws, source); ) sources.insert(source);
	}
	std::ofstream list(GetList(inMade));
	for (const std::string &source : sources)
	{
		// Skips sources that the kit has made itself, since the list also contains their sources
		if (source.starts_with(inMade)) continue;
		if (!fs::is_directory(source, ignored)) list << source << '\n';
		for (const fs::directory_entry &entry : fs::directory_iterator(source, ignored))
			if (entry.is_regular_file()) list << entry.path().string() << '\n';
	}
	list.close();
	fs::last_write_time(GetList(inMade), inBegun, ignored);
}

bool MadeContent::IsOld(const std::string &inMade)
{
	std::error_code ignored;
	const fs::file_time_type made = fs::last_write_time(GetList(inMade), ignored);
	std::ifstream list(GetList(inMade));
	for (std::string source; std::getline(list, source); )
		if (fs::last_write_time(source, ignored) > made) return true;
	return false;
}

void MadeContent::WarnIfOld()
{
	if (IsOld("out/kit")) std::fputs("Made content is older than its sources: run build/kit\n", stderr);
}
