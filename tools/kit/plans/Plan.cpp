#include "tools/kit/plans/Plan.h"
#include "tools/kit/plans/PlanReader.h"

std::optional<float> PlanRoom::GetFloorAbove(const GridCell &inCell, float inY) const
{
	for (const auto &[y, cells] : m_Floors)
		if (y > inY && cells.contains(inCell)) return y;
	return { };
}

bool PlanRoom::IsBuried(const GridCell &inCell, float inY) const
{
	const std::optional<float> above = GetFloorAbove(inCell, inY);
	return above && *above - inY < cHeadroom;
}

std::vector<ESide> PlanRoom::GetWalls(const GridCell &inCell) const
{
	std::vector<ESide> walls;
	for (const ESide side : cAllSides)
		if (!m_Cells.contains(inCell.GetBeyond(side))) walls.push_back(side);
	return walls;
}

float Opening::GetLintel() const
{
	static constexpr float cLintels[] = { 2.5f, 2.8f, 2.6f, 3.3f };
	return cLintels[int(m_Kind)];
}

const PlanRoom *Opening::GetLift() const
{
	if (m_From->IsLift()) return m_From;
	return m_To->IsLift()? m_To : nullptr;
}

Plan::Plan(const std::string &inFile)
{
	PlanReader(*this).Read(inFile);
}

std::vector<const Opening *> Plan::GetOpenings(const GridCell &inCell, ESide inSide, const PlanRoom &inRoom) const
{
	std::vector<const Opening *> found;
	for (const Opening &opening : m_Openings)
	{
		const bool leadsOut = opening.m_From == &inRoom && opening.m_Cell == inCell && opening.m_Side == inSide;
		const bool leadsIn = opening.m_To == &inRoom && opening.m_Cell == inCell.GetBeyond(inSide) && opening.m_Side == GetOpposite(inSide);
		if (leadsOut || leadsIn) found.push_back(&opening);
	}
	return found;
}

const std::string &Plan::GetVariant(const std::string &inThing) const
{
	const auto variant = m_Variants.find(inThing);
	return variant == m_Variants.end()? inThing : variant->second;
}
