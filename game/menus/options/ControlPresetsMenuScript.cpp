#include "engine/widgets/UIAnchor.h"
#include "engine/widgets/UILabel.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/time/TimeManager.h"
#include "game/menus/framework/MenuBtnScript_BASE.h"
#include "game/menus/framework/MenuScript_BASE.h"
#include "game/player/controls/ControlItemScript.h"

namespace
{
	/// Lets the player move a copy of the touch controls, "MAIN-HUD". Each item saves its position when it is let go
	class ControlPresetsMenuScript : public MenuScript_BASE
	{
	public:
		/// Shows "SAVE" from the first touch of a control until the scene ends. This is only a label: each control is saved when it is let go
		void			ControlsDidMove()									{ NeedPart<UILabel>(GetObject(), "./BackTopBtn/Label").m_Text = "SAVE"; }
		void			StartBkgActions() override							{ ActivateControlHUDChildren(true); }
		void			HideControls()										{ ActivateControlHUDChildren(false); }
		Task			StartBkgActionsMessage();
		void			ShowSavedLayout() const;

		// ---- Scenes may call these two functions by name. In spite of their names, both reset only the sizes: the positions stay
		void			ResetControlAnchorsToDefault();
		void			ReloadControlPositions()							{ ResetControlAnchorsToDefault(); }

	private:
		void			OnFirstRun() override								{ ActivateItems(false); }
		void			ActivateControlHUDChildren(bool inIsActive);
		void			ActivateItems(bool inIsActive);
	};

	class ControlPresetsMenuBtnScript : public MenuBtnScript_BASE
	{
		void			OnButton(const std::string &inName) override;
	};
}
COMPONENT(ControlPresetsMenuScript, .m_Operations = { OPERATION(ControlPresetsMenuScript, ControlsDidMove), OPERATION(ControlPresetsMenuScript, HideControls),
	OPERATION(ControlPresetsMenuScript, StartBkgActionsMessage), OPERATION(ControlPresetsMenuScript, ResetControlAnchorsToDefault),
	OPERATION(ControlPresetsMenuScript, ReloadControlPositions) });
COMPONENT(ControlPresetsMenuBtnScript, .m_Operations = { OPERATION(ControlPresetsMenuBtnScript, OnClick) });

/// Shows the saved positions in this menu's copy of the touch controls. Then reads the settings again for the scene's own controls, since the settings belong
/// to one set of controls at a time
void ControlPresetsMenuScript::ShowSavedLayout() const
{
	GameSettings::ForceReadSettingsFor(GetObject().GetPath(), false);
	GameSettings::ReloadConfiguration();
}

void ControlPresetsMenuScript::ResetControlAnchorsToDefault()
{
	for (UIAnchor *anchor : NeedPart<SceneObject>(GetObject(), "./MAIN-HUD").GetAllBelow<UIAnchor>()) anchor->GetObject().SetLocalScale({ 1, 1, 1 });
}

void ControlPresetsMenuScript::ActivateItems(bool inIsActive)
{
	for (ControlItemScript *item : GetObject().GetAllBelow<ControlItemScript>())
	{
		item->Activate(inIsActive);
		item->ComputeBounds();
	}
}

void ControlPresetsMenuScript::ActivateControlHUDChildren(bool inIsActive)
{
	ShowSavedLayout();
	ActivateItems(inIsActive);
}

Task ControlPresetsMenuScript::StartBkgActionsMessage()
{
	co_await TimeManager::WaitForSecondsWorldCompensated(0.5f);
	StartBkgActions();
}

void ControlPresetsMenuBtnScript::OnButton(const std::string &inName)
{
	ControlPresetsMenuScript &editor = GetPanel().Need<ControlPresetsMenuScript>();
	if (inName == "BackTopBtn")
	{
		GoBack("OptionsMenu");
		editor.HideControls();
	}
	else if (inName == "ResetTopBtn" || inName == "ResetPauseTopBtn")
	{
		GameSettings::RestoreGUIDefaults();
		editor.ShowSavedLayout();
	}
}
