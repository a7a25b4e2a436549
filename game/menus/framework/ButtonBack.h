#pragma once
#include "game/menus/framework/MenuEffects.h"

/// A button that does one thing
class ButtonBase : public Component
{
public:
	void				OnClick()											{ ButtonAction(); }

protected:
	virtual void		ButtonAction() = 0;
};

/// A back button for panels without a handler of their own: it leads to another panel
class ButtonBack : public ButtonBase
{
public:
	FIELD(MenuPlace, m_SlideSide, MenuPlace::MENU_RIGHT);
	FIELD(Ref<SceneObject>, m_GoTo);
	FIELD(std::string, m_SendMessageToGoTo);
	FIELD(bool, m_SavePlayerPrefs);
	FIELD(bool, m_ReloadPlayerPrefs);
	FIELD(Ref<SceneObject>, m_MoveWith);									///< The panel that leaves. Null: the button's parent

private:
	void				OnCreated() override;
	void				ButtonAction() override;
};

/// Marks a part of a panel
class PanelScript : public Component { };
