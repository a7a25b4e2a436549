#pragma once
#include <string>

/// Finds the expansion file on the device's external storage. Functions that find nothing return an empty path
class GooglePlayDownloader
{
public:
	static bool			RunningOnAndroid();
	static std::string	GetExpansionFilePath();								///< Returns the folder; empty without usable storage
	static std::string	GetMainOBBPath(const std::string &inFolder);		///< Returns an empty path when the file is missing
	static std::string	GetMainOBBPath_ifNoExist(const std::string &inFolder);
	static std::string	GetPatchOBBPath(const std::string &inFolder);
	static void			FetchOBB();											///< Starts the device's own downloader
	static void			resetPath();										///< Lets the device load the game's files again after a download
};
