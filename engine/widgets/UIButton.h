#pragma once
#include "engine/widgets/UIBinding.h"
#include "engine/widgets/UIControl.h"

class UIWidget;

/// Colours of a widget that shows a button's state
struct UITint
{
	FIELD(Ref<UIWidget>, m_Target);
	FIELD(Color, m_Normal);
	FIELD(Color, m_Hover);													///< Also while it has the focus
	FIELD(Color, m_Pressed);
	FIELD(Color, m_Disabled);
};

/// Shows that its object can be pressed. While it is disabled the object gets no clicks
class UIButton : public UIControl
{
public:
	FIELD(Ref<UIWidget>, m_Target);											///< None: the first widget on the object or below
	FIELD(Color, m_Normal);
	FIELD(Color, m_Hover, 0.85f, 0.95f, 1, 1);
	FIELD(Color, m_Pressed, 0.65f, 0.75f, 0.8f, 1);
	FIELD(Color, m_Disabled, 0.5f, 0.5f, 0.5f, 0.5f);
	FIELD(std::vector<UITint>, m_AlsoTints);								///< Further widgets, each with its own colours
	FIELD(UIBinding, m_OnClick);											///< Takes the object pressed: void OnBackPressed(SceneObject *inSender)
	FIELD(std::string, m_Axis);												///< This axis presses it, too, whenever a finger could: "Cancel" for a way back

	bool				LetsClicksPass() const override						{ return IsEnabled(); }
	bool				TakesFocus() const override							{ return IsEnabled(); }
};
