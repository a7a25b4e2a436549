#include "engine/light/LightCache.h"
#include "engine/core/Text.h"
#include <filesystem>

namespace fs = std::filesystem;

static std::vector<std::string> sFolders;
static std::string GetFile(const std::string &inFolder, uint64_t inMark) { return Text(inFolder, "/", inMark, ".light"); }

void LightCache::SetFolders(std::vector<std::string> inFolders) { sFolders = std::move(inFolders); }

bool LightCache::Find(uint64_t inMark, std::vector<RoomLight> &outLight)
{
	for (const std::string &folder : sFolders)
	{
		const std::string file = GetFile(folder, inMark);
		outLight.clear();
		if (!ReadLight(file, inMark, outLight)) continue;
		std::error_code ignored;
		fs::last_write_time(file, fs::file_time_type::clock::now(), ignored);	// The new date keeps the file from being removed as an old one
		return true;
	}
	return false;
}

bool LightCache::Keep(uint64_t inMark, const std::vector<RoomLight> &inLight)
{
	for (const std::string &folder : sFolders)
		if (WriteLight(GetFile(folder, inMark), inMark, inLight)) return true;
	return sFolders.empty();
}

void LightCache::RemoveOldFiles()
{
	static constexpr size_t cMostFiles = 1200;								// More than twice the number of rooms in the whole game
	for (const std::string &folder : sFolders)
	{
		std::vector<std::pair<fs::file_time_type, fs::path>> files;
		std::error_code ignored;
		for (const fs::directory_entry &entry : fs::directory_iterator(folder, ignored))
			if (entry.path().extension() == ".light") files.emplace_back(entry.last_write_time(ignored), entry.path());
		std::sort(files.begin(), files.end(), std::greater<>());
		for (size_t i = cMostFiles; i < files.size(); ++i) fs::remove(files[i].second, ignored);
	}
}
