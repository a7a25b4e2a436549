#pragma once
#include "engine/core/Math.h"

class UIWidget;

/// A rectangle of the screen, in pixels from the lower left
struct ScreenRect
{
	bool				Contains(const Vec2 &inPoint) const;
	Vec2				GetCenter() const									{ return m_Min + m_Size * 0.5f; }
	ScreenRect			GetScaled(float inFactor) const;					///< The rectangle enlarged about its centre

	Vec2				m_Min, m_Size;
};

/// Converts between the HUD's widgets and the screen, through the HUD's camera
class GUIConversions
{
public:
	static ScreenRect	GetRectFrom(const UIWidget &inWidget);				///< Returns an empty rectangle without a HUD camera
	static void			SetScreenPosition(UIWidget &ioSprite, float inX, float inY);	///< Does nothing without a HUD camera
};
