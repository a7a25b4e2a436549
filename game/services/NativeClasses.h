#pragma once

/// Names of the classes that the game uses on the device. A request that takes time returns an object with the methods "isDone", "isSuccessful" and "getResult"
namespace NativeClasses
{
	inline constexpr const char *cBuild = "android.os.Build";
	inline constexpr const char *cEnvironment = "android.os.Environment";
	inline constexpr const char *cIntent = "android.content.Intent";
	inline constexpr const char *cDownloaderActivity = "game.DownloaderActivity";
	inline constexpr const char *cReloader = "com.example.resetapplicationpath.DummyActivity";
	inline constexpr const char *cReview = "game.Review";					///< Methods: "requestReviewFlow", "launchReviewFlow"
	inline constexpr const char *cAnalytics = "game.Analytics";				///< Methods: "getVersion", "isInitialized", "initialize", "activateApp", "logEvent"
}
