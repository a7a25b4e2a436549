#pragma once
#include <string>

/// The bridge to the device's games service. Here a folder stands for it
class GoogleGamesBinding
{
public:
	static void			SetCloudSaveFileDirectory(const std::string &inFolder);
	static const std::string &GetCloudSaveFilePath();								///< Empty while there is none

	static void			DoLoadFromCloud(int inSaveSlot);							///< Ends with GoogleGamesManager::OnCloudLoadSucceeded
	static bool			DoSaveToCloud(int inSaveSlot, const std::string &inBytes);	///< Both false when it could not be written
	static bool			DoSaveToCloudImmediate(int inSaveSlot, const std::string &inBytes);
};
