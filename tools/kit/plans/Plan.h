#pragma once
#include "tools/kit/plans/PlanGrid.h"
#include "tools/kit/plans/SourceLine.h"
#include <deque>
#include <optional>

/// A way from one floor of a room up to another
struct Flight
{
	CellBlock			m_Cells;
	ESide				m_Uphill;
	float				m_Bottom, m_Top;
	bool				m_IsRamp;
};

struct PlanRoom
{
	float				GetTop() const										{ return m_Y + m_Height; }
	bool				IsLift() const										{ return m_Style["lift"] != "none"; }
	bool				HasFloor(const GridCell &inCell, float inY) const	{ return m_Floors.contains(inY) && m_Floors.at(inY).contains(inCell); }
	bool				IsBuried(const GridCell &inCell, float inY) const;	///< Under a platform
	std::optional<float> GetFloorAbove(const GridCell &inCell, float inY) const;
	std::vector<ESide>	GetWalls(const GridCell &inCell) const;

	char				m_Letter;
	std::string			m_Name;
	Options				m_Style;
	SourceLine			m_Line;
	size_t				m_Variant = 0;										///< Rooms of one use count on, so that the second kitchen isn't the first

	CellSet				m_Cells;											///< Its outline: those of its lowest floor
	CellBlock			m_Extent;
	float				m_Y = 0, m_Height = 0;
	std::map<float, CellSet> m_Floors;										///< By height
	CellSet				m_CutCorners;
	std::vector<Flight>	m_Flights;
};

/// A hole in the wall between two rooms
struct Opening
{
	enum class EKind : uint8_t { Door, Arch, Glass, Gate };				///< A gate is two of them, side by side

	float				GetSill() const										{ return m_Kind == EKind::Glass? 1.05f : 0; }
	float				GetLintel() const;
	float				GetWidth() const									{ return m_Kind == EKind::Gate? 4.6f : 2.4f; }
	bool				HasTemplate() const									{ return !m_Template.m_Text.empty(); }
	const PlanRoom *	GetLift() const;									///< The one of its rooms that is a lift, which brings its own doors
	const PlanRoom &	GetOther(const PlanRoom &inRoom) const				{ return &inRoom == m_From? *m_To : *m_From; }

	EKind				m_Kind;
	const PlanRoom *	m_From, *m_To;										///< It looks from one to the other
	GridCell			m_Cell;												///< In m_From
	ESide				m_Side;
	float				m_Y;
	Options::Value		m_Template;											///< Of a door, or of a gate that can close
	Options				m_Options;
	ESide				m_OtherHalf = ESide::North;							///< Of a gate: where it lies
};

/// Something that stands in a cell
struct Furnishing
{
	enum class EKind : uint8_t { Thing, Mark, Zone, Floor, Pillar };

	EKind				m_Kind;
	std::string			m_What;												///< A template, a name, or a part
	Options				m_Options;
	SourceLine			m_Line;												///< On which it is defined

	const PlanRoom *	m_Room = nullptr;
	GridCell			m_Cell;
	float				m_Y = 0;
	SourceLine			m_Where;											///< On which it is placed
};

/// A floor plan, read and checked; docs/levels.md tells the format
struct Plan
{
	explicit			Plan(const std::string &inFile);					///< Throws the first mistake with its line
						Plan(const Plan &) = delete;

	std::vector<const Opening *> GetOpenings(const GridCell &inCell, ESide inSide, const PlanRoom &inRoom) const;	///< In that wall, at any height

	std::deque<PlanRoom> m_Rooms;											///< All can be reached from the first one
	std::vector<Opening> m_Openings;
	std::vector<Furnishing> m_Furnishings;
};

/// Reads a plan and writes its template, inTo + ".xml", with a model for each room. Throws the first mistake
void					MakeDeck(const std::string &inRecipe, const std::string &inTo);
