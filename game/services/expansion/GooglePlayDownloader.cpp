#include "game/services/expansion/GooglePlayDownloader.h"
#include "engine/core/Log.h"
#include "engine/platform/Platform.h"
#include "engine/store/WholeFile.h"
#include "game/services/NativeClasses.h"
#include <filesystem>

namespace
{
	struct Package { std::string obb_package; int32_t obb_version; };
}

static NativeRef NeedClass(const char *inName)
{
	const NativeRef found = Platform::FindClass(inName);
	if (found == nullptr) throw NativeError(Text("there is no class ", inName));
	return found;
}

static std::optional<Package> populateOBBData()
{
	const NativeRef activity = Platform::GetActivity();
	if (activity == nullptr) return { };
	const std::string name = activity->Call<std::string>("getPackageName");
	if (!WholeFile::IsPlainName(name) || name == "..")
	{
		Log::Error("No name of a package: ", name);
		return { };
	}
	const NativeRef info = activity->Call<NativeRef>("getPackageManager")->Call<NativeRef>("getPackageInfo", { name, 0 });
	return Package{ name, NativeObject::ValueAs<int32_t>(info->GetField("versionCode")).value_or(0) };
}

static std::string GetPath(const std::string &inFolder, const char *inKind)
{
	const std::optional<Package> package = populateOBBData();
	if (!package || inFolder.empty()) return { };
	return Text(inFolder, "/", inKind, ".", package->obb_version, ".", package->obb_package, ".obb");
}

static std::string IfThere(const std::string &inPath)
{
	std::error_code missing;
	return std::filesystem::is_regular_file(inPath, missing)? inPath : "";
}

bool GooglePlayDownloader::RunningOnAndroid() { return Platform::FindClass(NativeClasses::cBuild) != nullptr; }

std::string GooglePlayDownloader::GetExpansionFilePath()
{
	const std::optional<Package> package = populateOBBData();
	const NativeRef environment = Platform::FindClass(NativeClasses::cEnvironment);
	if (!package || environment == nullptr || environment->Call<std::string>("getExternalStorageState") != "mounted") return { };
	return Text(environment->Call<NativeRef>("getExternalStorageDirectory")->Call<std::string>("getPath"), "/Android/obb/", package->obb_package);
}

std::string GooglePlayDownloader::GetMainOBBPath(const std::string &inFolder)			{ return IfThere(GetPath(inFolder, "main")); }
std::string GooglePlayDownloader::GetMainOBBPath_ifNoExist(const std::string &inFolder)	{ return GetPath(inFolder, "main"); }
std::string GooglePlayDownloader::GetPatchOBBPath(const std::string &inFolder)			{ return IfThere(GetPath(inFolder, "patch")); }

void GooglePlayDownloader::FetchOBB()
{
	static constexpr int32_t cWithoutAnimation = 0x10000;
	try
	{
		const NativeRef activity = Platform::GetActivity();
		if (activity == nullptr) throw NativeError("there is no activity");
		const NativeRef intent = NeedClass(NativeClasses::cIntent)->Call<NativeRef>("new", { activity, NeedClass(NativeClasses::cDownloaderActivity) });
		intent->Invoke("addFlags", { cWithoutAnimation });
		intent->Invoke("putExtra", { "returnActivity", activity->Call<NativeRef>("getClass")->Call<std::string>("getName") });
		activity->Invoke("startActivity", { intent });
	}
	catch (const NativeError &e)
	{
		Log::Error("Exception occurred while attempting to start DownloaderActivity - is the AndroidManifest.xml incorrect?");
		Log::Info(e.what());
	}
}

void GooglePlayDownloader::resetPath() { NeedClass(NativeClasses::cReloader)->Invoke("static__reload", { }); }
