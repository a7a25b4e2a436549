#pragma once
#include "engine/core/SceneObject.h"

class UIAnchor;
class UIWidget;

/// Shows and hides whole groups of the HUD's widgets
class GUIManager : public Component
{
public:
	CLASS_ENUM(AnchorType, TopLeft, TopRight, Cross, Message, Speech, Objective, Blood, HPBars)

	struct AnchorHolder
	{
		FIELD(std::vector<Ref<UIAnchor>>, m_Anchors);
		FIELD(std::vector<Ref<UIWidget>>, m_Sprites);
		FIELD(std::vector<Ref<Component>>, m_Script);
		FIELD(AnchorType, m_Type);
	};

	FIELD(std::vector<AnchorHolder>, m_Anchors);

	static void			SetVisibleGUIPart(AnchorType inType, bool inIsVisible);	///< Does nothing when the HUD has no such group
	static bool			GetVisibleGUIPart(AnchorType inType);

	STATIC_FIELD(Ref<GUIManager>, m_THIS);

private:
	void				OnEnabled() override								{ m_THIS = this; }
	void				OnDisabled() override								{ m_THIS = { }; }
	static AnchorHolder *Find(AnchorType inType);
};
