#include "tools/kit/surfaces/Pattern.h"

// Patterns that chance makes

namespace Painting
{

namespace
{
	/// So that what is on a plate doesn't go on behind its border
	Grid MakeApart(const Sheet &inSheet, const Grid &inGrid)
	{
		if (!inSheet.m_IsOnPlates) return inGrid;
		Grid apart(inGrid.m_Size);
		apart.Fill([&](int inX, int inY)
		{
			const int number = inSheet.m_Plates->m_Number[inGrid.GetIndex(inX, inY)];
			return inGrid.At(inX + int(Chance(number, 1, 7) * inGrid.m_Size), inY + int(Chance(number, 2, 7) * inGrid.m_Size));
		});
		return apart;
	}

	struct Noise : Pattern
	{
		FIELD(float, size, 0.5f);											///< Of its largest clouds
		FIELD(float, tall, 1);												///< So many times as high as wide
		FIELD(int, layers, 5);												///< Each one half as large as the one before
		FIELD(bool, folds, false);											///< Ridges, as in cloth

		Grid Make(Sheet &ioSheet) const override
		{
			return MakeApart(ioSheet, MakeNoise(ioSheet.m_Size, ioSheet.GetCells(size), ioSheet.GetCells(size * tall), layers, seed, folds));
		}
	};

	struct Cells : Pattern
	{
		FIELD(float, size, 0.2f);

		Grid Make(Sheet &ioSheet) const override							{ return MakeCells(ioSheet.m_Size, ioSheet.GetCells(size), seed); }
	};

	struct Scratches : Pattern
	{
		FIELD(int, count, 200);												///< On a square metre
		FIELD(float, length, 0.5f);											///< Of the longest ones

		Grid Make(Sheet &ioSheet) const override
		{
			return MakeApart(ioSheet, MakeScratches(ioSheet.m_Size, int(count * ioSheet.m_Width * ioSheet.m_Width), length / ioSheet.m_Width, seed));
		}
	};

	const bool cAreAdded[] = { AddPattern<Noise>("noise"), AddPattern<Cells>("cells"), AddPattern<Scratches>("scratches") };
}

}
