#pragma once
#include "engine/core/SceneFile.h"
#include "tools/kit/surfaces/Grid.h"
#include <memory>

namespace Painting
{

/// Where the plates of a surface lie
struct Plates
{
	explicit			Plates(int inSize)									: m_Across(inSize), m_Down(inSize), m_Number(size_t(inSize) * inSize) { }
	float				GetToBorder(size_t inPixel) const					{ return std::min(m_Across.m_Values[inPixel], m_Down.m_Values[inPixel]); }

	Grid				m_Across, m_Down;									///< Metres to the next border, left or right, above or below
	std::vector<char>	m_Number;											///< The letter that the plan gives each one
};

/// What a pattern must know of the surface that it comes on
struct Sheet
{
	float				ToPixels(float inMetres) const						{ return inMetres * m_Size / m_Width; }
	Vec2				ToMetres(int inX, int inY) const					{ return Vec2{ inX + 0.5f, inY + 0.5f } * (m_Width / m_Size) - m_Corner; }
	int					GetCells(float inMetres) const						{ return std::clamp(int(std::lround(m_Width / inMetres)), 1, m_Size); }

	int					m_Size = 512;
	float				m_Width = 2;
	Vec2				m_Corner;											///< Of the part that is being painted: places are measured from there
	std::shared_ptr<const Plates> m_Plates;									///< None until there are any
	bool				m_IsOnPlates = false;								///< Then each plate has clouds and scratches of its own
};

/// Somewhere on a surface, and what it does there. Each kind is an element of recipes; docs/kit.md lists them
struct Pattern
{
	virtual				~Pattern() = default;
	virtual Grid		Make(Sheet &ioSheet) const = 0;						///< How much of it is where

	FIELD(Color, color, -1, 0, 0, 1);										///< Covers; its alpha tells how well
	FIELD(Color, shade);													///< Darkens: multiplied with what is there
	FIELD(float, height, 0);												///< Metres that are added
	FIELD(float, gloss, -1);
	FIELD(float, metal, -1);
	FIELD(float, alpha, -1);
	FIELD(float, amount, 1);
	FIELD(float, from, 0);													///< Values from here on are to be seen ...
	FIELD(float, to, 1);													///< ... wholly from there on. The other way round shows what is left
	FIELD(float, bend, 0);													///< Metres by which its forms are distorted
	FIELD(float, edges, 0);													///< So much more of it at the borders of plates
	FIELD(int, seed, 0);													///< Another one gives another form of the same kind
};

/// Throws when there is no pattern of the element's name
std::unique_ptr<Pattern> ReadPattern(const FieldReader &inReader);

/// In the pattern's .cpp: static const bool sIsAdded = AddPattern<Noise>("noise");
using NewPattern = std::unique_ptr<Pattern> (*)(FieldReader inReader);
bool					AddPattern(const char *inName, NewPattern inNew);
template <class T> bool AddPattern(const char *inName)
{
	return AddPattern(inName, [](FieldReader inReader) -> std::unique_ptr<Pattern>
	{
		static const FieldTable cFields = FieldTable::Make<T>();
		auto pattern = std::make_unique<T>();
		inReader.ReadFields(pattern.get(), cFields, inReader.m_Node, FieldReader::EPass::Attributes);
		return pattern;
	});
}

}
