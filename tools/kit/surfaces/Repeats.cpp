#include "tools/kit/surfaces/Pattern.h"

// Patterns that repeat

namespace Painting
{

namespace
{
	/// Stripes: 1 in the middle of each, and 0 between them
	struct Stripes : Pattern
	{
		/// Number of stripes across and down. If both numbers are set, the stripes are diagonal
		FIELD(Vec2, times, 8, 0);

		Grid Make(Sheet &ioSheet) const override
		{
			Grid grid(ioSheet.m_Size);
			grid.Fill([&](int inX, int inY)
			{
				const float at = ((inX + 0.5f) * times.x + (inY + 0.5f) * times.y) / ioSheet.m_Size;
				return 1 - std::abs(at - std::floor(at) - 0.5f) * 2;
			});
			return grid;
		}
	};

	/// Raised diamonds that keep boots from slipping, in two alternating directions
	struct Lozenges : Pattern
	{
		FIELD(float, size, 0.1f);

		Grid Make(Sheet &ioSheet) const override
		{
			const int cells = std::max(2, ioSheet.GetCells(size) & ~1);
			Grid grid(ioSheet.m_Size);
			grid.Fill([&](int inX, int inY)
			{
				const float x = (inX + 0.5f) * cells / ioSheet.m_Size, y = (inY + 0.5f) * cells / ioSheet.m_Size;
				const float right = std::abs(x - int(x) - 0.5f), down = std::abs(y - int(y) - 0.5f);
				return std::max(0.0f, 1 - ((int(x) + int(y)) & 1? down * 2.3f + right * 7 : right * 2.3f + down * 7));
			});
			return grid;
		}
	};

	/// Woven threads
	struct Weave : Pattern
	{
		FIELD(float, size, 0.01f);

		Grid Make(Sheet &ioSheet) const override
		{
			const float turns = ioSheet.GetCells(size) * 2 * cPi / ioSheet.m_Size;
			Grid grid(ioSheet.m_Size);
			grid.Fill([&](int inX, int inY) { return 0.5f + 0.25f * std::sin((inX + 0.5f) * turns) + 0.25f * std::sin((inY + 0.5f) * turns); });
			return grid;
		}
	};

	const bool cAreAdded[] = { AddPattern<Stripes>("stripes"), AddPattern<Lozenges>("lozenges"), AddPattern<Weave>("weave") };
}

}
