#pragma once
#include "tools/kit/plans/Plan.h"
#include "tools/kit/plans/Styles.h"
#include "tools/kit/plans/RoomUse.h"

/// Fills a Plan from its file. PlanReader.cpp reads the lines, PlanLooks.cpp makes the
/// choices that styles leave open, and PlanLayout.cpp works out what depends on several lines
class PlanReader
{
public:
	explicit			PlanReader(Plan &outPlan)							: m_Plan(outPlan) { }
	void				Read(const std::string &inFile);

private:
	using Words = std::span<const std::string>;

	/// A cell of a drawn row: the letter of its room, and a symbol
	struct Entry
	{
		PlanRoom *		m_Room;
		GridCell		m_Cell;
		float			m_Y;
		bool			m_IsAir;
		char			m_Symbol;
		SourceLine		m_Where;											///< The file's line, and the cell's number in this line
	};

	/// A line of the plan that joins two rooms
	struct Join
	{
		Opening::EKind	m_Kind;
		const PlanRoom *m_From, *m_To;
		Options::Value	m_Template;
		Options			m_Options;
		bool			m_IsUsed = false;
	};

	// ---- Lines
	void				ReadStatement(const SourceLine &inLine);
	void				ReadRoom(Words inWords, const SourceLine &inLine);
	size_t				CountVariant(const std::string &inUse, const std::string &inRoom);
	Options				MakeStyle(const std::string &inStyle, const Options &inOwn, size_t inVariant, const SourceLine &inLine) const;
	void				ReadJoin(Opening::EKind inKind, Words inWords, const SourceLine &inLine);
	void				ReadLegend(Words inWords, const SourceLine &inLine);
	void				ReadPut(Words inWords, const SourceLine &inLine);
	void				ReadStorey(Words inWords, const SourceLine &inLine);
	void				ReadRow(const SourceLine &inLine);
	PlanRoom &			GetRoom(const std::string &inName, const SourceLine &inLine) const;

	// ---- Looks
	void				ChooseWalls();
	void				TellApart();
	void				VaryParts();

	// ---- Layout
	void				Measure(PlanRoom &ioRoom);
	void				CheckInside(const Entry &inEntry) const;
	void				CutCorner(const Entry &inEntry);
	void				FindFlights(PlanRoom &ioRoom, float inY, char inSymbol);
	void				AddDoor(const Entry &inEntry, ESide inSide);
	void				PairGate(Opening &ioHalf) const;
	void				AddWindows(Join &ioJoin);
	void				CheckAllAreReached() const;
	void				Furnish();
	const PlanRoom *	FindRoomAt(const GridCell &inCell, float inY) const;
	const Entry &		GetEntry(const GridCell &inCell, float inY) const;

	Plan &				m_Plan;
	Styles				m_Styles;
	std::vector<Entry>	m_Entries;
	std::vector<Join>	m_Joins;
	std::multimap<char, Furnishing> m_Legend;
	std::vector<Furnishing> m_Puts;											///< Things from "put" lines. Their cells are relative to the room's corner
	std::vector<Furnishing> m_RoomZones;
	std::set<float>		m_Storeys;
	std::map<std::string, size_t> m_NextVariants;							///< For each use, such as "Kitchen": the variant that the next room with this use gets
	std::optional<float> m_Y;												///< Height of the rows that are being read
	int					m_Row = 0;
};

inline constexpr std::string_view cDoorSymbols = "^>v<";					///< The symbols for doors, in the order of ESide
inline constexpr char cCornerSymbol = '/', cStairsSymbol = '=', cRampSymbol = '%', cPillarSymbol = '#';
