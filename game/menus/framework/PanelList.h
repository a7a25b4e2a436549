#pragma once
#include "engine/core/SceneObject.h"

class UIGrid;

/// A clipped list in a menu panel, nearly as wide as the screen. The list's own scale must stay 1, so Grow enlarges its clip rectangle, cells and items instead
class PanelList : public Component
{
public:
	FIELD(Ref<UIGrid>, m_Grid);
	FIELD(bool, m_GrowsInHeight, true);

	void				Grow(float inFactor);
};
