#pragma once
#include "engine/core/Math.h"
#include <compare>
#include <set>
#include <vector>

// The grid of a plan. Columns are counted towards the east, along x; rows are counted towards the south, against z

inline constexpr float cCellSize = 3, cStoreyHeight = 4.5f;
inline constexpr float cWallInset = 0.15f;									///< Distance from a cell's border to the surface of its wall
inline constexpr float cFloorThickness = 0.3f;
inline constexpr float cHeadroom = 2.6f;									///< Metres. A floor with less room below it becomes a solid platform

enum class ESide : uint8_t { North, East, South, West };
inline constexpr ESide cAllSides[] = { ESide::North, ESide::East, ESide::South, ESide::West };
inline constexpr const char *cSideWords[] = { "north", "east", "south", "west" };

inline float			GetYaw(ESide inSide)								{ return 90 * float(inSide); }
inline const char *		GetWord(ESide inSide)								{ return cSideWords[int(inSide)]; }
inline ESide			GetOpposite(ESide inSide)							{ return ESide((int(inSide) + 2) % 4); }
inline ESide			GetNext(ESide inSide)								{ return ESide((int(inSide) + 1) % 4); }	///< Returns the next side clockwise
inline bool				IsNorthOrSouth(ESide inSide)						{ return int(inSide) % 2 == 0; }

/// A point and a direction on a deck
struct Stance
{
	Stance				Moved(float inRight, float inUp, float inAhead) const;
	Stance				Raised(float inUp) const							{ return { m_At + cUp * inUp, m_Yaw }; }
	Stance				Turned(float inDegrees) const						{ return { m_At, m_Yaw + inDegrees }; }
	Vec3				GetAhead() const									{ return Moved(0, 0, 1).m_At - m_At; }
	Vec3				GetRight() const									{ return Moved(1, 0, 0).m_At - m_At; }

	Vec3				m_At;
	float				m_Yaw = 0;
};

struct GridCell
{
	auto				operator <=> (const GridCell &) const = default;
	GridCell			GetBeyond(ESide inSide) const;
	Vec3				GetMiddle(float inY) const;
	Stance				GetBorder(ESide inSide, float inY) const;			///< Returns the middle of the cell's border, looking outwards

	int					m_Row = 0, m_Column = 0;
};

using CellSet = std::set<GridCell>;

/// A rectangle of cells; both corners belong to it
struct CellBlock
{
	static CellBlock	Around(const CellSet &inCells);
	static std::vector<CellBlock> Cover(CellSet inCells);			///< Divides the cells into blocks, and returns the largest block first

	CellSet				GetCells() const;
	CellSet				GetEdge(ESide inSide) const;						///< Returns the block's outermost cells on this side
	float				GetWidth() const									{ return float(m_Last.m_Column - m_First.m_Column + 1) * cCellSize; }
	float				GetDepth() const									{ return float(m_Last.m_Row - m_First.m_Row + 1) * cCellSize; }
	float				GetLength(ESide inTowards) const					{ return IsNorthOrSouth(inTowards)? GetDepth() : GetWidth(); }
	Vec3				GetSize(float inHeight) const						{ return { GetWidth(), inHeight, GetDepth() }; }
	Vec3				GetMiddle(float inY) const							{ return (m_First.GetMiddle(inY) + m_Last.GetMiddle(inY)) / 2; }

	GridCell			m_First, m_Last;									///< The corners in the north-west and in the south-east
};
