#pragma once
#include "engine/widgets/UILabel.h"
#include "engine/widgets/UISprite.h"
#include "game/player/controls/ControllerManager.h"

/// Names the key or gamepad button for a control, such as "[E] OPEN", while the control can be used. For fingers, there is a button on the screen instead
class ControlPrompt : public Component
{
public:
	CLASS_ENUM(Alignment, Center, Right)

	FIELD(ControllerManager::ButtonType, m_Button);
	FIELD(std::string, m_Verb);
	FIELD(Color, m_Color);
	FIELD(Alignment, m_Alignment);											///< The part of the prompt that lies at its object's position
	/// Width of the widgets beside the prompt, in pixels of a screen 720 high. 0: the prompt never shrinks
	FIELD(float, m_Beside);
	FIELD(Ref<SceneObject>, m_Content);										///< Holds all parts of the prompt; switched on while the control can be used
	FIELD(Ref<UISprite>, m_Plate);
	FIELD(Ref<UISprite>, m_Frame);
	FIELD(Ref<UISprite>, m_Progress);										///< A bar that shows the progress of a PulseButton
	FIELD(Ref<UISprite>, m_KeyPlate);
	FIELD(Ref<UILabel>, m_KeyLabel);
	FIELD(Ref<UILabel>, m_VerbLabel);

	void				Set(std::string_view inVerb, const Color &inColor);

private:
	void				OnFrame() override;
	void				Layout();
	void				ShrinkToRoom() const;

	static constexpr int cNotLaidOut = -1;
	int					m_Names = cNotLaidOut;								///< ControlNames::GetRevision when the prompt was laid out
};
