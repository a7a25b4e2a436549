#pragma once
#include <string>

/// The bridge to the device's games service. Here a folder stands for the service
class GoogleGamesBinding
{
public:
	static void			SetCloudSaveFileDirectory(const std::string &inFolder);		///< "" when there is none
	static const std::string &GetCloudSaveFilePath();								///< At first a folder among the player's files

	static void			DoLoadFromCloud(int inSaveSlot);							///< Ends with GoogleGamesManager::OnCloudLoadSucceeded when it succeeds
	static bool			DoSaveToCloud(int inSaveSlot, const std::string &inBytes);	///< Both false when it could not be written
	static bool			DoSaveToCloudImmediate(int inSaveSlot, const std::string &inBytes) { return DoSaveToCloud(inSaveSlot, inBytes); }
};
