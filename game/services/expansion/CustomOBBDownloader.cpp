#include "game/services/expansion/CustomOBBDownloader.h"
#include "engine/app/App.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/net/Download.h"
#include "engine/platform/Platform.h"
#include "engine/widgets/UI.h"
#include "game/core/levels/LevelLoader.h"
#include "game/services/ServiceSettings.h"
#include "game/services/expansion/GooglePlayDownloader.h"
#include <filesystem>

COMPONENT(CustomOBBDownloader, .m_Operations = {
	OPERATION(CustomOBBDownloader, OnStartButton), OPERATION(CustomOBBDownloader, OnCancelButton),
	OPERATION(CustomOBBDownloader, OnExitButton), OPERATION(CustomOBBDownloader, __loadMainLevel) });

namespace
{
	struct Phrase
	{
		std::string		Get() const											{ return Platform::GetLanguage() == "fr"? m_French : m_English; }

		std::string		m_English, m_French;
	};

	struct AwakeScreen
	{
						AwakeScreen()										{ Platform::KeepScreenAwake(true); }
						~AwakeScreen()										{ Platform::KeepScreenAwake(false); }
	};
}

static constexpr int EXPECTED_SIZE = 395;									// Megabytes

static const Phrase DOWNLOADING_INFO
{
	Text("To play this game, you have to download more data (", EXPECTED_SIZE, " MB).\r\n",
		"It is recomended to use a WIFI connection.\r\nDo you wish to start download?"),
	Text("Pour jouer à ce jeu, vous devez télécharger un fichier (", EXPECTED_SIZE, " Mo).\r\n",
		"Il est recommandé d'utiliser une connexion WIFI.\r\nVoulez-vous continuer ?")
};
static const Phrase DOWNLOADING_ERROR
{
	"There has been an error, check your internet connection and try again.",
	"Une erreur est survenue, vérifiez votre connexion internet et recommencez."
};
static const Phrase DOWNLOADING_STARTED{ "Downloading...", "Téléchargement..." }, DOWNLOADING_FINISHED{ "Loading...", "Chargment..." };
static const Phrase START_BUTTON_LABEL{ "Yes", "Oui" }, EXIT_BUTTON_LABEL{ "No", "Non" }, CANCEL_BUTTON_LABEL{ "Cancel", "Annuler" };

// ---- The screen

static void SetCaption(SceneObject &ioButton, const Phrase &inCaption)
{
	if (UILabel *const label = ioButton.GetBelow<UILabel>(EInactive::Include)) label->m_Text = inCaption.Get();
}

void CustomOBBDownloader::OnCreated()
{
	SetCaption(*m_StartButton, START_BUTTON_LABEL);
	SetCaption(*m_ExitButton, EXIT_BUTTON_LABEL);
	SetCaption(*m_CancelButton, CANCEL_BUTTON_LABEL);
	HideAllButtons();
	m_ProgressBar->GetObject().SetActive(false);
	m_StatusLabel->m_Text.clear();
	m_Stretch->SetEnabled(true);
}

void CustomOBBDownloader::OnFirstRun()
{
	if (m_LoadingScreen) m_LoadingScreen->SetActive(false);
	switch (CheckOBBFile())
	{
	case ObbStatus::Ready:
		World::LoadScene(ToName(m_LevelToLoad));
		break;
	case ObbStatus::Missing:
		m_StatusLabel->m_Text = DOWNLOADING_INFO.Get();
		ShowStartExitButton();
		break;
	case ObbStatus::Error:
		m_StatusLabel->m_Text = DOWNLOADING_ERROR.Get();
		Log::Error("External Storage is not available");
		break;
	}
}

CustomOBBDownloader::ObbStatus CustomOBBDownloader::CheckOBBFile()
{
	const std::string folder = GooglePlayDownloader::GetExpansionFilePath();
	if (folder.empty()) return ObbStatus::Error;
	const std::string file = GooglePlayDownloader::GetMainOBBPath(folder);
	Log::Info("expPath ", folder);
	Log::Info("Main ", file);
	Log::Info(file.empty()? "mainPath not available" : "Main " + file);
	return file.empty()? ObbStatus::Missing : ObbStatus::Ready;
}

void CustomOBBDownloader::HideAllButtons()
{
	for (const Ref<SceneObject> &button : { m_StartButton, m_ExitButton, m_CancelButton }) button->SetActive(false);
}

void CustomOBBDownloader::ShowStartExitButton()
{
	m_StartButton->SetActive(true);
	m_ExitButton->SetActive(true);
	m_CancelButton->SetActive(false);
	m_ProgressBar->GetObject().SetActive(false);
	UI::SuggestFocus(m_StartButton.Get());
}

void CustomOBBDownloader::ShowCancelButton()
{
	HideAllButtons();
	m_CancelButton->SetActive(true);
	m_ProgressBar->GetObject().SetActive(true);
}

void CustomOBBDownloader::UpdateProgress(float inProgress)
{
	m_ProgressBar->SetValue(inProgress);
	m_ProgressBarLabel->m_Text = inProgress == 0? "..." : Text(int(inProgress * 100), "%");
}

void CustomOBBDownloader::OnStartButton()
{
	m_Download.Stop();
	m_StatusLabel->m_Text = DOWNLOADING_STARTED.Get();
	UpdateProgress(0);
	ShowCancelButton();
	m_Download.Start(this, DownloadFromOwnServer());
}

void CustomOBBDownloader::OnCancelButton()
{
	m_Download.Stop();
	m_StatusLabel->m_Text = DOWNLOADING_INFO.Get();
	ShowStartExitButton();
}

void CustomOBBDownloader::OnExitButton()
{
	m_Download.Stop();
	App::Quit();
}

void CustomOBBDownloader::__loadMainLevel()
{
	Log::Info("restart");
	LevelLoader::WarpInstant(LevelLoaderData::Levels::SlotSelection);
}

// ---- The download

static Download::Request GetQuerry(const ServiceSettings &inSettings, std::string_view inUri, const std::string &inFile)
{
	std::string address = Text("http://", inSettings.SERVER_URL, ":", inSettings.m_Port);
	for (char c : inUri) address += c == ' '? "%20" : Text(c);
	return
	{
		.m_Address = address, .m_File = inFile, .m_MaxBytes = INT32_MAX, .m_MaxSilence = inSettings.m_MaxSilence,
		.m_Headers = { "Host: " + inSettings.SERVER_URL, "User-Agent: undefined", "Accept:", "Connection: close" },
		.m_IsDirect = true, .m_NeedsLength = true
	};
}

void CustomOBBDownloader::HandleError(const std::string &inReason)
{
	Log::Error(inReason);
	m_StatusLabel->m_Text = DOWNLOADING_ERROR.Get();
	ShowStartExitButton();
}

Task CustomOBBDownloader::DownloadFromOwnServer()
{
	co_await NextFrame();
	const ServiceSettings settings = ServiceSettings::Load();
	if (settings.SERVER_URL.empty()) co_return HandleError("No host is set for the expansion file");
	const std::string folder = GooglePlayDownloader::GetExpansionFilePath(), file = GooglePlayDownloader::GetMainOBBPath_ifNoExist(folder);
	if (file.empty()) co_return HandleError("External Storage is not available");

	Log::Info("About to create directory ", folder);
	std::error_code ignored;												// If the folder can't be created, creating the file reports the error
	std::filesystem::create_directories(folder, ignored);
	Log::Info("About to create file ", file, ".tmp");
	Log::Info("Downloading: ", settings.SERVER_URL);

	const AwakeScreen awake;
	const Download download(GetQuerry(settings, SERVER_PATH, file));
	while (download.GetState() == Download::EState::Running)
	{
		if (download.GetTotalBytes() > 0) UpdateProgress(float(double(download.GetReceivedBytes()) / double(download.GetTotalBytes())));
		co_await NextFrame();
	}
	Log::Info(download.GetHeader());
	if (download.GetState() != Download::EState::Done) co_return HandleError(download.GetError());

	UpdateProgress(1);
	HideAllButtons();
	m_StatusLabel->m_Text = DOWNLOADING_FINISHED.Get();
	co_await NextFrame();
	GooglePlayDownloader::resetPath();
	Log::Info("Downloading Finished!");
}
