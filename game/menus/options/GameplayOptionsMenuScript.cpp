#include "game/menus/options/GameplayOptionsMenuScript.h"
#include "engine/widgets/UICheckBox.h"
#include "engine/widgets/UILabel.h"
#include "engine/widgets/UISprite.h"
#include "game/core/levels/LevelLoader.h"
#include "game/core/saves/DataManager.h"
#include "game/core/settings/DifficultyManager.h"
#include "game/core/settings/GameSettings.h"
#include "game/menus/framework/PopupWindowScript.h"
#include "game/menus/options/OptionControl.h"
#include "game/menus/options/OptionsSlider.h"
#include "game/player/AutoRegeneration.h"

static constexpr float cNotOwnedAlpha = 0.3f;

namespace
{
	class GameplayOptionsMenuBtnScript : public OptionControl
	{
		void			OnButton(const std::string &inName) override;
	};
}
COMPONENT(GameplayOptionsMenuScript, .m_Operations = { OPERATION(GameplayOptionsMenuScript, HidePopup) });
COMPONENT(GameplayOptionsMenuBtnScript, .m_Operations = { OPERATION(GameplayOptionsMenuBtnScript, OnClick),
	OPERATION(GameplayOptionsMenuBtnScript, OnAutoHealCheckChanged), OPERATION(GameplayOptionsMenuBtnScript, OnAutoShootCheckChanged) });

void GameplayOptionsMenuScript::OnCreated()
{
	TitledMenu::OnCreated();
	m_OrigTextColor = NeedPart<UILabel>(GetObject(), "./AutoHealLbl").m_Color;
	if (SceneObject *const popup = m_PopupWindow? nullptr : World::Find("PopupWindow")) m_PopupWindow = popup->Get<PopupWindowScript>();

	m_DifficultySlider->OnValueChanged.Add(this, &GameplayOptionsMenuScript::OnDifficultyChanged);
	m_DifficultySlider->SetValue(ToName(DifficultyManager::DifficultySettings()), true);
	DescribeDifficulty();
	m_IsInitialized = true;
}

/// Adjusts the description's line width to the size of the screen. The layout scales only the letters
void GameplayOptionsMenuScript::OnLaidOut()
{
	UILabel *const description = FindPart<UILabel>(GetObject(), "./SliderDescLbl");
	if (description == nullptr) return;
	if (m_DescriptionWidth == 0) m_DescriptionWidth = description->m_LineWidth;
	description->m_LineWidth = int(float(m_DescriptionWidth) * _menuScaleRatio);
}

void GameplayOptionsMenuScript::SetPanelBeforeNewGame(bool inIsBeforeNewGame)
{
	m_PanelBeforeNewGame = inIsBeforeNewGame;
	NeedPart<SceneObject>(GetObject(), "./ContinueBtn").SetActive(inIsBeforeNewGame);
}

SceneObject *GameplayOptionsMenuScript::GetFirstFocus() const
{
	return m_PanelBeforeNewGame? GetObject().Find("./ContinueBtn") : TitledMenu::GetFirstFocus();
}

// ---- Difficulty

static const char *GetDescription(DifficultyDefs::Difficulty inDifficulty)
{
	using enum DifficultyDefs::Difficulty;
	switch (inDifficulty)
	{
	case Easy:		return "Easier difficulty, suitable for players that have little to no experience with shooters. "
						"Enemies have slower reactions and their attacks do not cause much damage.";
	case Medium:	return "An exciting experience for skilled players who enjoy playing action games. "
						"Enemies behave normally and their attacks cause standard damage.";
	case Hard:		return "A challenge only for the bravest players, which requires mastery of all the hero's abilities. "
						"The enemies are very aggressive and their attacks cause enormous damage.";
	case Hell:		return "Worse than hell on earth, it will really give you nightmares. This mod equals suicide. "
						"Enemies and their behavior is completely unpredictable and every attack is deadly.";
	}
	return "";
}

void GameplayOptionsMenuScript::DescribeDifficulty()
{
	if (UILabel *const label = FindPart<UILabel>(GetObject(), "./SliderDescLbl")) label->m_Text = GetDescription(DifficultyManager::DifficultySettings());
}

void GameplayOptionsMenuScript::OnDifficultyChanged(const std::string &inValue)
{
	const DifficultyDefs::Difficulty chosen = DifficultyManager::ConvertDifficulty(inValue);
	if (!m_IsInitialized || chosen == DifficultyManager::DifficultySettings()) return;
	DifficultyManager::SetupDifficulty(chosen);
	DescribeDifficulty();
}

// ---- Check boxes

void GameplayOptionsMenuScript::SetupOptions()
{
	SetupAutoHeal();
	if (UICheckBox *const box = FindPart<UICheckBox>(GetObject(), "./AutoShootChB")) box->m_IsChecked = GameSettings::Defaults().m_AutoShoot;
}

void GameplayOptionsMenuScript::SetupAutoHeal()
{
	static constexpr Color cGreyedOut{ 0.5f, 0.5f, 0.5f, 0.5f };
	UICheckBox *const box = FindPart<UICheckBox>(GetObject(), "./AutoHealChB");
	if (box == nullptr) return;
	const bool isOwned = AutoRegeneration::IsEnabled();
	box->SetEnabled(isOwned);
	box->m_IsChecked = isOwned && GameSettings::Defaults().m_AutoHealing;
	box->GetObject().NeedBelow<UISlicedSprite>().m_Color.a = isOwned? 1 : cNotOwnedAlpha;
	NeedPart<UILabel>(GetObject(), "./AutoHealLbl").m_Color = isOwned? m_OrigTextColor : cGreyedOut;
	if (SceneObject *const note = GetObject().Find("./AutoHealNoteLbl")) note->SetActive(!isOwned);
}

void GameplayOptionsMenuScript::ShowAutohealPopupBuy()
{
	if (!m_PopupWindow) return;
	m_PopupWindow->SetAnswerType(PopupAnswerType::POPUP_OK);
	m_PopupWindow->SetType(PopupType::POPUP_INFO);
	m_PopupWindow->SetTitleText("AUTOHEAL");
	m_PopupWindow->SetInfoText("This item is currently unavailable. In order to unlock it, you will need to buy it in the Armory later in the game.");
	m_PopupWindow->ShowPopupImmediately(true);
}

void GameplayOptionsMenuScript::HidePopup()
{
	if (m_PopupWindow) m_PopupWindow->ShowPopup(false);
}

// ---- Buttons

static void StartNewGame()
{
	// While another scene loads, the warp below would be ignored, but the old progress would be lost
	if (LevelLoader::IsWarping()) return;
	DataManager::ResetData(PlayerStatus::CurrentCharacter);
	SlotManager::ForceSave();
	LevelLoader::Warp(LevelLoader::Levels::Awakening00);
}

void GameplayOptionsMenuBtnScript::OnButton(const std::string &inName)
{
	GameplayOptionsMenuScript &page = GetPanel().Need<GameplayOptionsMenuScript>();
	if (inName == "BackBtn")												GoBack(page.IsPanelBeforeNewGame()? "CharacterMenu" : "OptionsMenu");
	else if (inName == "BackPauseBtn")										GoBack("OptionsMenu");
	else if (inName == "ContinueBtn")										StartNewGame();
	else if (inName == "AutoHealChB" && !AutoRegeneration::IsEnabled())		page.ShowAutohealPopupBuy();
}
