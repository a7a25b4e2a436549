#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

/// Finds the cloud slot that a save key belongs to: one for each save slot, and slot 0 for what both share
class CloudDataWrapper
{
public:
	static void			SetString(std::string_view inKey, std::string_view inValue);
	static void			SetInt(std::string_view inKey, int32_t inValue);
	static void			SetFloat(std::string_view inKey, float inValue);
	static std::string	GetString(std::string_view inKey, std::string_view inDefault);
	static int32_t		GetInt(std::string_view inKey, int32_t inDefault);
	static float		GetFloat(std::string_view inKey, float inDefault);
	static bool			HasKey(std::string_view inKey);
	static void			DeleteKey(std::string_view inKey);
	static int			GetAndroidCloudSlot(std::string_view inKey);
	static bool			Save();														///< False when a changed slot could not be written
	static void			BeginSave(std::function<void (bool inIsSaved)> inThen);		///< For frames: on another thread
};
