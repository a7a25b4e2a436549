#pragma once
#include "engine/core/ComponentClass.h"

/// Lets the controls on the screen fade while keys, the mouse or a gamepad are in use. They stay enabled: who is disabled is dead for
/// keys and pads, too
class TouchPanel : public Component
{
public:
	CLASS_ENUM(EInUse, Unknown, Fingers, Others)

	FIELD(bool, m_IsForOthers);												///< The other way round: it fades while fingers are in use

	static bool		AreFingersInUse();

private:
	void			OnEnabled() override;
	void			OnFrame() override;
	float			GetAlpha() const										{ return AreFingersInUse() != m_IsForOthers; }

	STATIC_FIELD(EInUse, m_InUse);											///< Is remembered from level to level
};
