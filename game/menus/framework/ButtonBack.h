#pragma once
#include "game/menus/framework/MenuEffects.h"

/// Base class for buttons. The derived class decides what a click does
class ButtonBase : public Component
{
public:
	void				OnClick()											{ ButtonAction(); }

protected:
	virtual void		ButtonAction() = 0;
};

/// A back button. Its fields say where it leads, so its panel needs no handler of its own
class ButtonBack : public ButtonBase
{
public:
	FIELD(MenuPlace, m_SlideSide, MenuPlace::MENU_RIGHT);
	FIELD(Ref<SceneObject>, m_GoTo);
	FIELD(std::string, m_SendMessageToGoTo);
	FIELD(bool, m_SavePlayerPrefs);
	FIELD(bool, m_ReloadPlayerPrefs);
	FIELD(Ref<SceneObject>, m_MoveWith);									///< The panel that slides away. If null, the button's parent

private:
	void				OnCreated() override;
	void				ButtonAction() override;
};

/// Does nothing. Scenes may use it to mark a part of a panel
class PanelScript : public Component { };
