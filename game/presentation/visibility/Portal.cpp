#include "game/presentation/visibility/Portal.h"
#include "engine/picture/Room.h"
#include "game/presentation/visibility/SectorGraph.h"

COMPONENT(Portal, .m_Operations = { OPERATION(Portal, Open), OPERATION(Portal, Close) });

void Portal::Open() { Count(1); }
void Portal::Close() { Count(-1); }

void Portal::Count(int inChange)
{
	m_IsOpened += inChange;
	UpdateDoorway();
	SectorGraph::UpdateGraph();
}

void Portal::UpdateDoorway()
{
	if (Doorway *const doorway = GetObject().Get<Doorway>()) doorway->m_IsOpen = InOpened();
}
