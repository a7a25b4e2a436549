#pragma once
#include "engine/widgets/UIElement.h"

/// Lays its object's children out in cells, in their order in the tree; the first child is at the object's origin. Children that are switched off get no cell
class UIGrid : public UIElement
{
public:
	FIELD(float, m_CellWidth, 200);
	FIELD(float, m_CellHeight, 200);
	FIELD(int, m_PerLine, 0);												///< Cells in a line; 0: all in one line
	FIELD(bool, m_IsUpright, false);										///< If true, the lines are columns, otherwise rows

	void				Reposition();							///< Places the children at once, even while disabled. Runs by itself when the grid is enabled

private:
	void				OnEnabled() override								{ Reposition(); }
};
