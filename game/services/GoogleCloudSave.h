#pragma once
#include <optional>
#include <string>

/// The bytes of the four cloud slots, and the files with which they are exchanged with the games service
class GoogleCloudSave
{
public:
	static constexpr int MAX_SAVE_SIZE = 131072, cNumSlots = 4;

	static bool			SlotIndexIsValid(int inSlot)								{ return inSlot >= 0 && inSlot < cNumSlots; }
	static const std::string *GetCloudSaveSlot(int inSlot);							///< Returns null for a slot that doesn't exist
	static void			SetCloudSaveSlot(int inSlot, std::string inBytes);

	static std::string	CloudSaveLoadPath(int inSlot);
	static std::string	LoadCloudSaveSlotFromDisk(int inSlot);						///< Returns an empty text when there is no file
	static std::optional<std::string> TryLoadCloudSaveSlotFromDisk(int inSlot);	///< Returns nothing when the file exists but can't be read
	/// Writes the whole file or nothing. Returns false when that fails
	static bool			SaveCloudSaveSlotToDisk(int inSlot, const std::string &inBytes);
	static bool			SetDamagedSlotAside(int inSlot);					///< Renames a damaged file and logs an error. Returns false when that fails

	// ---- Conflicts: two devices have changed the same slot
	static std::string	CloudSaveLoadPathForConflict(int inSlot, const std::string &inResolvedVersion, bool inLocalData);
	static std::string	CloudSaveLoadPathForResolution(int inSlot, const std::string &inResolvedVersion);
	static std::string	LoadCloudSaveConflictBytesFromDisk(int inSlot, const std::string &inResolvedVersion, bool inLocalData);
	static bool			SaveCloudSaveConflictResolutionToDisk(int inSlot, const std::string &inResolvedVersion, const std::string &inBytes);
};
