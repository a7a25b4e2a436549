#include "tools/kit/plans/PlanGrid.h"

Stance Stance::Moved(float inRight, float inUp, float inAhead) const
{
	return { m_At + Quat::FromEuler({ 0, m_Yaw, 0 }) * Vec3{ inRight, inUp, inAhead }, m_Yaw };
}

Vec3 GridCell::GetMiddle(float inY) const
{
	return { (float(m_Column) + 0.5f) * cCellSize, inY, -(float(m_Row) + 0.5f) * cCellSize };
}

Stance GridCell::GetBorder(ESide inSide, float inY) const
{
	return Stance{ GetMiddle(inY), GetYaw(inSide) }.Moved(0, 0, cCellSize / 2);
}

GridCell GridCell::GetBeyond(ESide inSide) const
{
	static constexpr GridCell cSteps[] = { { -1, 0 }, { 0, 1 }, { 1, 0 }, { 0, -1 } };
	return { m_Row + cSteps[int(inSide)].m_Row, m_Column + cSteps[int(inSide)].m_Column };
}

CellBlock CellBlock::Around(const CellSet &inCells)
{
	CellBlock block{ *inCells.begin(), *inCells.rbegin() };
	for (const GridCell &cell : inCells)
	{
		block.m_First.m_Column = std::min(block.m_First.m_Column, cell.m_Column);
		block.m_Last.m_Column = std::max(block.m_Last.m_Column, cell.m_Column);
	}
	return block;
}

static CellBlock FindLargest(const CellSet &inCells)
{
	CellBlock best;
	int most = 0;
	for (const GridCell &first : inCells)
	{
		int widest = int(inCells.size());
		for (int row = first.m_Row; inCells.contains({ row, first.m_Column }); ++row)
		{
			int width = 1;
			while (width < widest && inCells.contains({ row, first.m_Column + width })) ++width;
			widest = width;
			const int count = width * (row - first.m_Row + 1);
			if (count <= most) continue;
			most = count;
			best = { first, { row, first.m_Column + width - 1 } };
		}
	}
	return best;
}

std::vector<CellBlock> CellBlock::Cover(CellSet inCells)
{
	std::vector<CellBlock> blocks;
	while (!inCells.empty())
	{
		blocks.push_back(FindLargest(inCells));
		for (const GridCell &cell : blocks.back().GetCells()) inCells.erase(cell);
	}
	return blocks;
}

CellSet CellBlock::GetCells() const
{
	CellSet cells;
	for (int row = m_First.m_Row; row <= m_Last.m_Row; ++row)
		for (int column = m_First.m_Column; column <= m_Last.m_Column; ++column) cells.insert({ row, column });
	return cells;
}

CellSet CellBlock::GetEdge(ESide inSide) const
{
	const CellSet all = GetCells();
	CellSet edge = all;
	std::erase_if(edge, [&](const GridCell &inCell) { return all.contains(inCell.GetBeyond(inSide)); });
	return edge;
}
