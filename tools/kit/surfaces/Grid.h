#pragma once
#include "engine/core/Math.h"
#include <vector>

namespace Painting
{

/// A value for each pixel of a surface, mostly from 0 to 1. Its right side meets its left one, its lower side the upper one
struct Grid
{
	explicit			Grid(int inSize, float inValue = 0)					: m_Size(inSize), m_Values(size_t(inSize) * inSize, inValue) { }
	float &				At(int inX, int inY)								{ return m_Values[GetIndex(inX, inY)]; }
	float				At(int inX, int inY) const							{ return m_Values[GetIndex(inX, inY)]; }
	float				Between(float inX, float inY) const;				///< Smoothly between the pixels
	size_t				GetIndex(int inX, int inY) const					{ return size_t(inY & (m_Size - 1)) * m_Size + (inX & (m_Size - 1)); }
	template <class Function> void Fill(const Function &inValueAt)
	{
		for (int y = 0; y < m_Size; ++y)
			for (int x = 0; x < m_Size; ++x) m_Values[size_t(y) * m_Size + x] = inValueAt(x, y);
	}

	int					m_Size;												///< A power of two
	std::vector<float>	m_Values;
};

/// The same chance for the same numbers, 0 to below 1
float					Chance(int inX, int inY, int inSeed);

/// Clouds in ever finer layers. Each value between 0 and 1 is as frequent as any other: what lies above 0.7 covers 30 % of the surface
Grid					MakeNoise(int inSize, int inCellsAcross, int inCellsDown, int inLayers, int inSeed, bool inHasFolds = false);

/// Ragged cells: 1 on the lines where they meet, less further inside
Grid					MakeCells(int inSize, int inCells, int inSeed);

/// Fine lines that cross each other
Grid					MakeScratches(int inSize, int inCount, float inLength, int inSeed);	///< The longest ones, as a part of the surface

}
