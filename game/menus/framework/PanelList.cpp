#include "game/menus/framework/PanelList.h"
#include "engine/picture/Picture.h"
#include "engine/widgets/UIDraggablePanel.h"
#include "engine/widgets/UIGrid.h"
#include "engine/widgets/UIPanel.h"

COMPONENT(PanelList);

void PanelList::Grow(float inFactor)
{
	static constexpr float cSideMargins = 100;
	UIPanel &panel = GetObject().Need<UIPanel>();
	GetObject().SetLocalPosition({ });
	panel.m_ClipCenter = { };
	panel.m_ClipSize = { float(Picture::GetWidth()) - cSideMargins, panel.m_ClipSize.y * (m_GrowsInHeight? inFactor : 1) };
	m_Grid->m_CellWidth *= inFactor;
	m_Grid->m_CellHeight *= inFactor;
	for (SceneObject *item : m_Grid->GetObject().GetChildren()) item->SetLocalScale(item->GetLocalScale() * inFactor);
	m_Grid->Reposition();
	if (UIDraggablePanel *const scroll = GetObject().Get<UIDraggablePanel>()) scroll->ResetPosition();
}
