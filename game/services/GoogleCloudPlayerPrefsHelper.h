#pragma once
#include <cstdint>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>

/// Values by key in the four cloud slots: what this run has stored in them. Saving a slot keeps the keys that this run has neither
/// set nor deleted. A slot that doesn't exist takes everything and holds nothing
class GoogleCloudPlayerPrefsHelper
{
public:
	static bool			SetString(int inSlot, std::string_view inKey, std::string_view inValue);
	static bool			SetInt(int inSlot, std::string_view inKey, int32_t inValue);
	static bool			SetFloat(int inSlot, std::string_view inKey, float inValue);
	static std::string	GetString(int inSlot, std::string_view inKey, std::string_view inDefault);
	static int32_t		GetInt(int inSlot, std::string_view inKey, int32_t inDefault);
	static float		GetFloat(int inSlot, std::string_view inKey, float inDefault);
	static bool			HasKey(int inSlot, std::string_view inKey);
	static bool			DeleteKey(int inSlot, std::string_view inKey);				///< True when it was there
	static void			DeleteAll(int inSlot);

	static bool			Save(int inSlot, bool inImmediate);							///< False when it could not be written: the slot stays changed
	static bool			SaveAllSlots(bool inImmediate);								///< Those that have changed
	static bool			GetSaveSlotHasChanged(int inSlot);
	static void			SetSaveSlotIsChanged(int inSlot, bool inHasChanged);
	static void			ReloadDictionary(int inSlot);								///< From the slot's bytes; what was not saved is lost
	static void			ReloadAllDictionaries();
	static bool			LoadFromDisk(int inSlot);									///< Bytes and dictionary. False when the file is unreadable or damaged
	static const nlohmann::json &GetDictionary(int inSlot);							///< Null when the slot has none
	static void			SetDictionary(int inSlot, const nlohmann::json &inDictionary);
	static bool			IsLoaded(int inSlot);										///< The slot's content has arrived in this run, though it may be empty
};
