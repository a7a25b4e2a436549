#pragma once
#include <optional>
#include <string>

/// The four cloud slots as bytes, and the files in which they travel to the bridge and back
class GoogleCloudSave
{
public:
	static constexpr int MAX_SAVE_SIZE = 131072, cNumSlots = 4;

	static bool			SlotIndexIsValid(int inSlot)								{ return inSlot >= 0 && inSlot < cNumSlots; }
	static const std::string *GetCloudSaveSlot(int inSlot);							///< None for a slot that doesn't exist
	static void			SetCloudSaveSlot(int inSlot, std::string inBytes);

	static std::string	CloudSaveLoadPath(int inSlot);
	static std::string	LoadCloudSaveSlotFromDisk(int inSlot);						///< Empty when there is none
	static std::optional<std::string> TryLoadCloudSaveSlotFromDisk(int inSlot);		///< None, and an error in the log, when it is there and can't be read
	static bool			SaveCloudSaveSlotToDisk(int inSlot, const std::string &inBytes);	///< All or nothing; false and an error in the log when it fails
	static bool			SetDamagedSlotAside(int inSlot);					///< Logs an error. False when its file is still in place

	// ---- A slot that two devices have changed
	static std::string	CloudSaveLoadPathForConflict(int inSlot, const std::string &inResolvedVersion, bool inLocalData);
	static std::string	CloudSaveLoadPathForResolution(int inSlot, const std::string &inResolvedVersion);
	static std::string	LoadCloudSaveConflictBytesFromDisk(int inSlot, const std::string &inResolvedVersion, bool inLocalData);
	static bool			SaveCloudSaveConflictResolutionToDisk(int inSlot, const std::string &inResolvedVersion, const std::string &inBytes);
};
