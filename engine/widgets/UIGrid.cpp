#include "engine/widgets/UIGrid.h"

COMPONENT(UIGrid, .m_Priority = -50, .m_Operations = { OPERATION(UIGrid, Reposition) });

void UIGrid::Reposition()
{
	int number = 0;
	for (SceneObject *child : GetObject().GetChildren())
	{
		if (!child->IsSwitchedOn() || child->IsDoomed()) continue;
		const int along = m_PerLine > 0? number % m_PerLine : number, across = m_PerLine > 0? number / m_PerLine : 0;
		const int column = m_IsUpright? across : along, row = m_IsUpright? along : across;
		child->SetLocalPosition({ float(column) * m_CellWidth, -float(row) * m_CellHeight, child->GetLocalPosition().z });
		++number;
	}
}
