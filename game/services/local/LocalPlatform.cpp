#include "engine/app/App.h"
#include "engine/core/Log.h"
#include "engine/platform/TableObject.h"
#include "game/services/GoogleGamesManager.h"
#include "game/services/NativeClasses.h"
#include "game/services/ServiceSettings.h"
#include "game/services/local/LocalSocialPlatform.h"

namespace
{
	/// Stands in for the games service. The files of the cloud slots are already the copy, so nothing is uploaded or downloaded
	class LocalGameHelper : public NativeObject
	{
		NativeValue		Invoke(std::string_view inMethod, const NativeArguments &inArguments) override;
	};

	/// Replaces a phone's services on a desktop. Nothing leaves the machine
	class LocalPlatform : public IPlatform
	{
	public:
		explicit		LocalPlatform(const ServiceSettings &inSettings);
		NativeRef		FindClass(std::string_view inName) override;
		ISocialPlatform *GetSocialPlatform() override						{ return &m_Social; }

	private:
		std::map<std::string_view, NativeRef> m_Classes;
		LocalSocialPlatform m_Social;
	};
}

static std::shared_ptr<IPlatform> MakeLocalPlatform()
{
	const ServiceSettings settings = ServiceSettings::Load();
	return settings.m_HasLocalPlatform? std::make_shared<LocalPlatform>(settings) : nullptr;
}
static const bool sIsDefault = Platform::SetDefault(&MakeLocalPlatform);

NativeValue LocalGameHelper::Invoke(std::string_view inMethod, const NativeArguments &inArguments)
{
	if (inMethod == "GetCloudSaveFileDirectory") return LocalSocialPlatform::GetFolder();
	if (inMethod == "DoSaveToCloud" || inMethod == "DoSaveToCloudImmediate") return { };
	if (inMethod == "DoLoadFromCloud")
	{
		const int32_t slot = std::get<int32_t>(inArguments.at(0));
		Platform::Answer(GoogleGamesManager::cObjectName, "CloudLoadSucceeded", Text(R"({"statusCode":0, "saveSlotIndex":)", slot, "}"));
		return { };
	}
	Log::Info("Local platform: ", inMethod, " needs a games service, and there is none");
	if (inMethod == "DoSignIn") Platform::Answer(GoogleGamesManager::cObjectName, "SignInFailed", "");
	return { };
}

static TableObject::Method Logs(const char *inText, NativeValue inResult = { })
{
	return [=](const NativeArguments &)
	{
		Log::Info("Local platform: ", inText);
		return inResult;
	};
}

static NativeRef MakeActivity(const ServiceSettings &inSettings)
{
	const NativeRef info = TableObject::Make({ }, { { "versionCode", inSettings.m_VersionCode } });
	const NativeRef packages = TableObject::Make({ { "getPackageInfo", TableObject::Returns(info) } });
	return TableObject::Make(
		{ { "getPackageName", TableObject::Returns(inSettings.m_Package) }, { "getPackageManager", TableObject::Returns(packages) } },
		{ { "mHelper", std::make_shared<LocalGameHelper>() } });
}

static NativeRef MakeStorage()
{
	const NativeRef folder = TableObject::Make({ { "getPath", [](const NativeArguments &) { return App::GetDataFolder() + "Storage"; } } });
	return TableObject::Make({
		{ "getExternalStorageState", TableObject::Returns("mounted") },
		{ "getExternalStorageDirectory", TableObject::Returns(folder) } });
}

static NativeRef MakeReview()
{
	const NativeRef refused = TableObject::Make({ { "isDone", TableObject::Returns(true) }, { "isSuccessful", TableObject::Returns(false) } });
	return TableObject::Make({ { "requestReviewFlow", Logs("there is no store to ask for a review", refused) } });
}

static NativeRef MakeAnalytics()
{
	return TableObject::Make({
		{ "getVersion", TableObject::Returns("Analytics: local") },
		{ "isInitialized", TableObject::Returns(true) },
		{ "activateApp", Logs("analytics activated, nothing is sent") },
		{ "logEvent", Logs("an analytics event, nothing is sent") } });
}

static NativeValue Reload(const NativeArguments &)
{
	Platform::Answer("CustomOBBDownloader", "__loadMainLevel", "");
	return { };
}

LocalPlatform::LocalPlatform(const ServiceSettings &inSettings) : m_Classes{
	{ Platform::cPlayerClass,		TableObject::Make({ }, { { "currentActivity", MakeActivity(inSettings) } }) },
	{ NativeClasses::cEnvironment,	MakeStorage() },
	{ NativeClasses::cReloader,		TableObject::Make({ { "static__reload", &Reload } }) },
	{ NativeClasses::cReview,		MakeReview() },
	{ NativeClasses::cAnalytics,	MakeAnalytics() } }
{
}

NativeRef LocalPlatform::FindClass(std::string_view inName)
{
	const auto found = m_Classes.find(inName);
	return found != m_Classes.end()? found->second : nullptr;
}
