#pragma once
#include "engine/widgets/UIElement.h"

ENUM(ESide, BottomLeft, Left, TopLeft, Top, TopRight, Right, BottomRight, Bottom, Center)

/// Keeps its object at a side or corner of the screen; what it hangs under counts as standing in the middle, so that a page takes its corners along
class UIAnchor : public UIElement
{
public:
	FIELD(ESide, m_Side, ESide::Center);
	FIELD(Vec2, m_RelativeOffset);											///< From there, in widths and heights of the screen
	FIELD(Vec2, m_PixelOffset);												///< And in its parent's units

	void				Place();											///< Happens at its creation and before each frame's steps

private:
	void				OnCreated() override								{ Place(); }
	void				OnEnabled() override								{ Place(); }
	void				OnFrame() override									{ Place(); }
};
