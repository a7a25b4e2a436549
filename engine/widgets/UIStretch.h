#pragma once
#include "engine/widgets/UIElement.h"

/// The last three scale both directions alike: by the screen's height; by its diagonal, which keeps sizes in millimetres on long and on short phones;
/// or by its width where that has less room than its height
ENUM(EStretch, Both, Width, Height, ByHeight, ByDiagonal, Inside)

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
