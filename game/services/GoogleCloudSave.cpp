#include "game/services/GoogleCloudSave.h"
#include "engine/core/Log.h"
#include "engine/core/Resource.h"
#include "engine/core/World.h"
#include "game/services/GoogleGamesBinding.h"
#include <array>
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <system_error>
#include <unistd.h>

namespace fs = std::filesystem;

static std::array<std::string, GoogleCloudSave::cNumSlots> sSlots;
static const bool sIsAdded = AddFacility(EMoment::Restart, []() { sSlots = { }; });

const std::string *GoogleCloudSave::GetCloudSaveSlot(int inSlot)				{ return SlotIndexIsValid(inSlot)? &sSlots[inSlot] : nullptr; }
void GoogleCloudSave::SetCloudSaveSlot(int inSlot, std::string inBytes)			{ if (SlotIndexIsValid(inSlot)) sSlots[inSlot] = std::move(inBytes); }

// ---- Files

static void Check(bool inIsWell, const std::string &inFile) { if (!inIsWell) throw std::system_error(errno, std::generic_category(), inFile); }

/// An open file or folder
struct Opened
{
			Opened(const std::string &inPath, int inFlags) : m_Path(inPath), m_File(::open(inPath.c_str(), inFlags | O_CLOEXEC, 0644)) { Check(m_File >= 0, m_Path); }
			Opened(const Opened &) = delete;
			~Opened()															{ ::close(m_File); }
	void	Flush()																{ Check(::fsync(m_File) == 0, m_Path); }
	void	Write(std::string_view inBytes)
	{
		while (!inBytes.empty())
		{
			const ssize_t written = ::write(m_File, inBytes.data(), inBytes.size());
			Check(written > 0, m_Path);
			inBytes.remove_prefix(written);
		}
	}

	std::string	m_Path;
	int		m_File;
};

/// Beside the old file first, then in its place: whatever happens, the one or the other is there, whole
static bool WriteWhole(const std::string &inPath, const std::string &inBytes)
{
	try
	{
		if (GoogleGamesBinding::GetCloudSaveFilePath().empty()) throw std::runtime_error("no folder is known");
		const std::string side = inPath + ".new";
		{
			Opened file(side, O_WRONLY | O_CREAT | O_TRUNC);
			file.Write(inBytes);
			file.Flush();
		}
		fs::rename(side, inPath);
		Opened(fs::path(inPath).parent_path().string(), O_RDONLY | O_DIRECTORY).Flush();
		return true;
	}
	catch (const std::exception &) { Log::CaughtException("writing a cloud slot"); return false; }
}

static std::string ReadWhole(const std::string &inPath)
{
	std::error_code none;
	if (!fs::exists(inPath, none)) return { };
	try { return Resources::ReadFile(inPath); }
	catch (const std::exception &) { Log::CaughtException("reading a cloud slot"); return { }; }
}

std::string GoogleCloudSave::CloudSaveLoadPath(int inSlot)						{ return Text(GoogleGamesBinding::GetCloudSaveFilePath(), "/GPG_CloudSave_", inSlot); }
std::string GoogleCloudSave::LoadCloudSaveSlotFromDisk(int inSlot)				{ return ReadWhole(CloudSaveLoadPath(inSlot)); }
bool GoogleCloudSave::SaveCloudSaveSlotToDisk(int inSlot, const std::string &inBytes) { return WriteWhole(CloudSaveLoadPath(inSlot), inBytes); }

// ---- Conflicts

static std::string GetConflictPath(int inSlot, const std::string &inVersion, std::string_view inEnd) { return Text(GoogleGamesBinding::GetCloudSaveFilePath(), "/GPG_CloudSave_Conflict_", inSlot, "_", inVersion, "_", inEnd); }

/// The games service makes up the versions' names: none may lead into another folder
static bool IsPlainName(const std::string &inVersion)
{
	const bool isPlain = inVersion.find_first_of("/\\") == inVersion.npos;
	if (!isPlain) Log::Error("No version of a cloud slot: ", inVersion);
	return isPlain;
}

std::string GoogleCloudSave::CloudSaveLoadPathForConflict(int inSlot, const std::string &inResolvedVersion, bool inLocalData)	{ return GetConflictPath(inSlot, inResolvedVersion, inLocalData? "local" : "server"); }
std::string GoogleCloudSave::CloudSaveLoadPathForResolution(int inSlot, const std::string &inResolvedVersion)					{ return GetConflictPath(inSlot, inResolvedVersion, "resolution"); }

std::string GoogleCloudSave::LoadCloudSaveConflictBytesFromDisk(int inSlot, const std::string &inResolvedVersion, bool inLocalData)
{
	return IsPlainName(inResolvedVersion)? ReadWhole(CloudSaveLoadPathForConflict(inSlot, inResolvedVersion, inLocalData)) : std::string();
}

bool GoogleCloudSave::SaveCloudSaveConflictResolutionToDisk(int inSlot, const std::string &inResolvedVersion, const std::string &inBytes)
{
	return IsPlainName(inResolvedVersion) && WriteWhole(CloudSaveLoadPathForResolution(inSlot, inResolvedVersion), inBytes);
}
