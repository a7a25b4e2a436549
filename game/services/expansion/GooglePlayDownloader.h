#pragma once
#include <string>

/// Finds the expansion file on the device's external storage. An empty path stands for none
class GooglePlayDownloader
{
public:
	static bool			RunningOnAndroid();
	static std::string	GetExpansionFilePath();								///< The folder; none without usable storage
	static std::string	GetMainOBBPath(const std::string &inFolder);		///< None when the file is missing
	static std::string	GetMainOBBPath_ifNoExist(const std::string &inFolder);
	static std::string	GetPatchOBBPath(const std::string &inFolder);
	static void			FetchOBB();											///< Starts the device's own downloader
	static void			resetPath();										///< Has the device reload the game's files after a download
};
