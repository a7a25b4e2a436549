#pragma once
#include "engine/widgets/UIElement.h"

ENUM(ESide, BottomLeft, Left, TopLeft, Top, TopRight, Right, BottomRight, Bottom, Center)

/// Keeps its object at a side or corner of the screen. The object's parent counts as the middle
/// of the screen, so a page that slides takes the widgets in its corners along
class UIAnchor : public UIElement
{
public:
	FIELD(ESide, m_Side, ESide::Center);
	FIELD(Vec2, m_RelativeOffset);											///< Offset from the side or corner m_Side, in widths and heights of the screen
	FIELD(Vec2, m_PixelOffset);												///< Further offset, in the units of the object's parent
	/// Width divided by height. On a wider screen, the object is placed as if the screen had this shape
	FIELD(float, m_WidestScreen, 100);

	/// Runs when the anchor is created or enabled, and in each frame before most other components
	void				Place();

private:
	void				OnCreated() override								{ Place(); }
	void				OnEnabled() override								{ Place(); }
	void				OnFrame() override									{ Place(); }
};
