#include "game/presentation/visibility/SectorGraph.h"
#include "engine/core/Log.h"

static bool Holds(const std::vector<Ref<Sector>> &inSectors, const Sector *inSector)
{
	return std::find(inSectors.begin(), inSectors.end(), inSector) != inSectors.end();
}

std::vector<Sector *> SectorGraph::GetSectorsFor(const Vec3 &inPosition)
{
	std::vector<Sector *> found;
	for (const Ref<Sector> &sector : m_NodeList)
		if (sector->Contains(inPosition)) found.push_back(sector.Get());
	return found;
}

bool SectorGraph::AddSector(Sector &inSector)
{
	if (Holds(m_NodeList, &inSector)) return false;
	m_NodeList.push_back(&inSector);
	UpdateGraph();
	return true;
}

bool SectorGraph::RemoveSector(Sector &inSector)
{
	auto isGone = [&inSector](const Ref<Sector> &inOther) { return !inOther || inOther == &inSector; };
	std::erase_if(m_InsideSectors, isGone);
	if (std::erase_if(m_NodeList, isGone) == 0) return false;
	UpdateGraph();
	return true;
}

void SectorGraph::EnteringSector(Sector &inSector)
{
	if (Holds(m_InsideSectors, &inSector)) return;
	m_InsideSectors.push_back(&inSector);
	UpdateGraph();
}

void SectorGraph::LeavingSector(Sector &inSector)
{
	std::erase(m_InsideSectors, &inSector);
	UpdateGraph();
}

SectorGraph::Sectors SectorGraph::FindVisible()
{
	Sectors visible;
	for (const Ref<Sector> &sector : m_InsideSectors)
		if (Holds(m_NodeList, sector.Get())) visible.push_back(sector);
		else Log::Error("Invalid Node Index");
	for (size_t next = 0; next < visible.size(); ++next)
		for (const Sector::SConnectionInfo &connection : visible[next]->m_Neighbours)
		{
			const Sector *const beyond = connection.m_Sector.Get();
			const bool isOpen = !connection.m_Portal || connection.m_Portal->InOpened();
			if (isOpen && Holds(m_NodeList, beyond) && !Holds(visible, beyond)) visible.push_back(connection.m_Sector);
		}
	return visible;
}

/// Shows new sectors before it hides others, so that objects in both stay on
void SectorGraph::UpdateGraph()
{
	const Sectors visible = FindVisible();
	for (const Ref<Sector> &sector : visible) sector->Show();
	for (const Ref<Sector> &sector : m_NodeList)
		if (!Holds(visible, sector.Get())) sector->Hide();
}

void SectorGraph::OnBeforeLODChange()
{
	for (const Ref<Sector> &sector : m_NodeList) sector->ReleaseContents();
}

void SectorGraph::OnAfterLODChange()
{
	UpdateGraph();
	for (const Ref<Sector> &sector : m_NodeList) sector->RetakeExclusiveRenderers();
}
