#include "engine/core/Log.h"
#include "engine/sound/AudioSource.h"
#include "game/core/levels/LevelLoader.h"
#include "game/core/saves/DatabaseWrapper.h"
#include "game/core/time/TimeManager.h"
#include "game/menus/ingame/InGameMenu.h"
#include "game/presentation/CameraProfileManager.h"
#include "game/presentation/ScreenFader.h"
#include "game/progression/augmentations/AugmentationMenuID.h"

// InGameMenu's view of the augmentation menu, which is a scene of its own, loaded over the level

static constexpr float cFadeTime = 0.5f;

void InGameMenu::StartAugmentationMenu(const Res<AudioClip> &inStartClip, Callback inOnAugmentationApplied, Callback inOnAugmentationCanceled)
{
	if (!IsFree())
	{
		if (inOnAugmentationCanceled) inOnAugmentationCanceled();
		return;
	}

	InGameMenu &menu = *m_THIS;
	menu.m_OnAugmentationApplied = std::move(inOnAugmentationApplied);
	menu.m_OnAugmentationClosed = std::move(inOnAugmentationCanceled);
	menu.BeginView(View::Augmentation);
	menu.m_AugmentationFade.Start(&menu, menu.OpenAugmentationMenu(inStartClip));
}

Task InGameMenu::OpenAugmentationMenu(Res<AudioClip> inStartClip)
{
	constexpr LevelLoader::Levels cLevel = LevelLoader::Levels::AugmentationMenu;
	ScreenFader::FadeToBlack(cFadeTime);
	co_await TimeManager::WaitForSecondsWorldCompensated(cFadeTime);
	if (World::HasScene(ToName(cLevel))) co_await World::WhenLoaded(LevelLoader::LoadLevelAsync(cLevel, true));
	ScreenFader::FadeIn(cFadeTime);

	m_AugmentationMenu = World::FindFirst<AugmentationMenuID>();
	if (!m_AugmentationMenu)
	{
		Log::Error("Failed to load AugmentationMenu!");
		CloseAugmentationMenu();
		co_return;
	}

	FreezeWorld();
	// During this wait, the menu's camera profile becomes active and switches the HUD's camera on
	co_await NextFrame();
	if (Camera *const hud = CameraProfileManager::HUDCamera()) hud->SetEnabled(false);
	if (AudioSource *const sound = AudioSource::PlayAt(inStartClip, { })) sound->m_Spatial = 0;
	m_AugmentationMenu->OnAugmentationApplied.Add(this, [this]() { LeaveAugmentationMenu(m_OnAugmentationApplied); });
	m_AugmentationMenu->OnAugmentationCanceled.Add(this, [this]() { LeaveAugmentationMenu(m_OnAugmentationClosed); });
	m_AugmentationMenu->SetupCamera();
	m_AugmentationMenu->SetEnabled(true);
}

void InGameMenu::LeaveAugmentationMenu(Callback inCallback)
{
	if (m_AugmentationFade.IsRunning()) return;
	m_OnAugmentationClosed = std::move(inCallback);
	m_AugmentationFade.Start(this, FadeOutAugmentationMenu());
}

Task InGameMenu::FadeOutAugmentationMenu()
{
	ScreenFader::FadeToBlack(cFadeTime);
	co_await TimeManager::WaitForSecondsWorldCompensated(cFadeTime);
	CloseAugmentationMenu();
	ScreenFader::FadeIn(cFadeTime);
}

void InGameMenu::CloseAugmentationMenu()
{
	if (m_AugmentationMenu) World::Destroy(m_AugmentationMenu->GetObject());
	if (Camera *const hud = CameraProfileManager::HUDCamera()) hud->SetEnabled(true);
	EndView();
	if (const Callback onClosed = std::exchange(m_OnAugmentationClosed, nullptr)) onClosed();
	DatabaseWrapper::ReadActualAugmentations();
}
