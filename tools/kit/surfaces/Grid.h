#pragma once
#include "engine/core/Math.h"
#include <vector>

namespace Painting
{

/// A value for each pixel of a surface, mostly from 0 to 1. The right side continues at the left one, and the lower side at the upper one
struct Grid
{
	explicit			Grid(int inSize, float inValue = 0)					: m_Size(inSize), m_Values(size_t(inSize) * inSize, inValue) { }
	float &				At(int inX, int inY)								{ return m_Values[GetIndex(inX, inY)]; }
	float				At(int inX, int inY) const							{ return m_Values[GetIndex(inX, inY)]; }
	float				Between(float inX, float inY) const;				///< Returns a value interpolated between the pixels
	size_t				GetIndex(int inX, int inY) const					{ return size_t(inY & (m_Size - 1)) * m_Size + (inX & (m_Size - 1)); }
	template <class Function> void Fill(const Function &inValueAt)
	{
		for (int y = 0; y < m_Size; ++y)
			for (int x = 0; x < m_Size; ++x) m_Values[size_t(y) * m_Size + x] = inValueAt(x, y);
	}

	int					m_Size;												///< Pixels along each side, a power of two
	std::vector<float>	m_Values;
};

/// Returns a random number from 0 to below 1, which is always the same for the same arguments
float					Chance(int inX, int inY, int inSeed);

/// Makes clouds in finer and finer layers. All values between 0 and 1 are equally frequent: those above 0.7 cover 30 % of the surface
Grid					MakeNoise(int inSize, int inCellsAcross, int inCellsDown, int inLayers, int inSeed, bool inHasFolds = false);

/// Makes irregular cells: 1 on the lines between them, less further inside
Grid					MakeCells(int inSize, int inCells, int inSeed);

/// Makes fine lines that cross each other
Grid					MakeScratches(int inSize, int inCount, float inLength, int inSeed);	///< inLength: of the longest line, as a fraction of the surface

}
