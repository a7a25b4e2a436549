#pragma once
#include "engine/widgets/UIElement.h"

/// ByHeight and ByDiagonal scale width and height alike. ByDiagonal keeps sizes in millimetres the same on long and on short phones
ENUM(EStretch, Both, Width, Height, ByHeight, ByDiagonal)

/// Scales its object with the screen, from the moment it is enabled
class UIStretch : public UIElement
{
public:
	FIELD(EStretch, m_Stretch, EStretch::Both);
	FIELD(Vec2, m_ScreenSize, 1, 1);										///< The size of the screen on which the scale is 1

private:
	void				OnEnabled() override								{ Fit(); }
	void				OnFrame() override									{ Fit(); }
	void				Fit();
};
