#pragma once
#include "engine/picture/Renderer.h"
#include "game/world/InteractiveObject.h"

/// A button or console that can be pressed once. It sends "MESSAGE_ON" and flashes its lights
class InteractiveButton : public InteractiveUsableObject
{
public:
	FIELD(std::vector<Ref<SceneObject>>, m_TargetFlow);
	FIELD(std::vector<Ref<Renderer>>, m_Helpers);							///< Lights that attract attention until the button is pressed
	FIELD(std::vector<Ref<Renderer>>, m_FlashRenderer);
	FIELD(Color, m_FlashColor, 0, 1, 0, 1);
	/// Number of changes between white and the flash colour. After an odd number, the lights keep the flash colour
	FIELD(int, m_Cycles, 5);
	FIELD(bool, m_Used);

	bool				OnUse() override;

private:
	Task				Hide();
	Task				Flash(Ref<Renderer> inLight);
};
