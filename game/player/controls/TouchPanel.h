#pragma once
#include "engine/core/ComponentClass.h"
#include "engine/input/Input.h"

/// Lets the controls on the screen fade while keys, the mouse or a gamepad are in use. They stay enabled: who is disabled is dead for
/// keys and pads, too
class TouchPanel : public Component
{
public:
	FIELD(bool, m_IsForOthers);												///< The other way round: it fades while fingers are in use

private:
	void			OnEnabled() override;
	void			OnFrame() override;
	float			GetAlpha() const										{ return (Input::GetDeviceInUse() == EDevice::Fingers) != m_IsForOthers; }
};
