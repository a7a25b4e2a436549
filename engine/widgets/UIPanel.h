#pragma once
#include "engine/widgets/UIElement.h"

/// Holds widgets together. A widget belongs to the nearest panel above it: it is faded by that one and hidden while that one is disabled
class UIPanel : public UIElement
{
public:
	FIELD(float, m_Alpha, 1);
	FIELD(int, m_Order, 0);													///< Among all panels: higher ones draw, and are touched, in front of lower ones
	FIELD(bool, m_IsClipped, false);										///< Nothing below it shows, or can be touched, outside of this rectangle
	FIELD(Vec2, m_ClipCenter);												///< In the panel's own space
	FIELD(Vec2, m_ClipSize);
};
