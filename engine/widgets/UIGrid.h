#pragma once
#include "engine/widgets/UIElement.h"

/// Lays its object's children out in cells, in their order in the tree; the first is at its origin. Children that are switched off get no cell
class UIGrid : public UIElement
{
public:
	FIELD(float, m_CellWidth, 200);
	FIELD(float, m_CellHeight, 200);
	FIELD(int, m_PerLine, 0);												///< 0: all in one
	FIELD(bool, m_IsUpright, false);										///< Lines run downwards

	void				Reposition();										///< At once, also while it is switched off; being enabled does it too

private:
	void				OnEnabled() override								{ Reposition(); }
};
