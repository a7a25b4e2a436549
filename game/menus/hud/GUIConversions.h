#pragma once
#include "engine/core/Math.h"

class UIWidget;

/// A rectangle of the screen, in pixels from the lower left
struct ScreenRect
{
	bool				Contains(const Vec2 &inPoint) const					{ return inPoint.x >= m_Min.x && inPoint.y >= m_Min.y && inPoint.x < m_Min.x + m_Size.x && inPoint.y < m_Min.y + m_Size.y; }
	Vec2				GetCenter() const									{ return m_Min + m_Size * 0.5f; }
	ScreenRect			GetScaled(float inFactor) const						{ return { m_Min - m_Size * ((inFactor - 1) / 2), m_Size * inFactor }; }	///< About its centre

	Vec2				m_Min, m_Size;
};

/// Between the HUD's widgets and the screen, through the HUD's camera
class GUIConversions
{
public:
	static ScreenRect	GetRectFrom(const UIWidget &inWidget);				///< As it is seen: with the scale of all above it. Only once the HUD camera is ready
	static void			SetScreenPosition(UIWidget &ioSprite, float inX, float inY);	///< Nothing without a HUD camera
};
