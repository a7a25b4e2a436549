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

/// Leads from a panel without a handler of its own to another one
class ButtonBack : public ButtonBase
{
public:
	FIELD(MenuPlace, m_SlideSide, MenuPlace::MENU_RIGHT);
	FIELD(Ref<SceneObject>, m_GoTo);
	FIELD(std::string, m_SendMessageToGoTo);
	FIELD(bool, m_SavePlayerPrefs);
	FIELD(bool, m_ReloadPlayerPrefs);
	FIELD(Ref<SceneObject>, m_MoveWith);									///< The panel that leaves. None: the button's parent

private:
	void				OnCreated() override;
	void				ButtonAction() override;
};

/// Marks a part of a panel
class PanelScript : public Component { };
