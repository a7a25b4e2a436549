#include "tools/kit/surfaces/Pattern.h"
#include "engine/core/Text.h"
#include <stdexcept>

namespace Painting
{

namespace
{
	// ---- Everywhere

	/// Part of a picture: what it holds is measured from its corner, and ends at its borders
	struct Part : Pattern
	{
		FIELD(std::string, name);
		FIELD(Vec2, at);
		FIELD(Vec2, size);

		Grid Make(Sheet &ioSheet) const override
		{
			ioSheet.m_Corner = ioSheet.m_Corner + at;
			if (size == Vec2()) return Grid(ioSheet.m_Size, 1);
			Grid grid(ioSheet.m_Size);
			grid.Fill([&](int inX, int inY) { const Vec2 p = ioSheet.ToMetres(inX, inY); return p.x > 0 && p.y > 0 && p.x < size.x && p.y < size.y? 1 : 0; });
			return grid;
		}
	};

	/// From 0 at the top to 1 at the bottom
	struct Fade : Pattern
	{
		FIELD(float, turn, 0);

		Grid Make(Sheet &ioSheet) const override
		{
			Grid grid(ioSheet.m_Size);
			const Vec2 way{ std::sin(ToRadians(turn)) / ioSheet.m_Width, std::cos(ToRadians(turn)) / ioSheet.m_Width };
			grid.Fill([&](int inX, int inY) { const Vec2 p = ioSheet.ToMetres(inX, inY) * way; return p.x + p.y; });
			return grid;
		}
	};

	// ---- Chance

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

	// ---- What repeats

	/// 1 in the middle of each stripe and 0 between them
	struct Stripes : Pattern
	{
		FIELD(Vec2, times, 8, 0);											///< How many there are across and down; both make them slanted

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

	/// Raised lozenges that keep boots from slipping, by turns across and down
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

	/// Threads across and down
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

	// ---- Plates

	/// The plan shows them as letters: rows parted by commas, one letter for each little square. All that comes after them may know their borders
	struct PlatesElement : Pattern
	{
		FIELD(std::vector<std::string>, plan);
		FIELD(float, gap, 0.012f);

		Grid Make(Sheet &ioSheet) const override
		{
			std::vector<std::string> rows = plan;
			for (const std::string &row : rows) if (row.empty() || row.size() != rows[0].size()) throw std::runtime_error("all rows of a plan are equally long");
			if (rows.empty()) rows = { "A" };
			const int numAcross = int(rows[0].size()), numDown = int(rows.size()), size = ioSheet.m_Size;
			const float across = ioSheet.m_Width / numAcross, down = ioSheet.m_Width / numDown;
			auto count = [&](int inX, int inY, int inRight, int inDown)		// Squares of the same letter from here to the border
			{
				int same = 0;
				for (int x = inX, y = inY; same < std::max(numAcross, numDown); ++same)
				{
					x = (x + inRight + numAcross) % numAcross;
					y = (y + inDown + numDown) % numDown;
					if (rows[y][x] != rows[inY][inX]) break;
				}
				return float(same);
			};
			struct Square { float m_Left, m_Right, m_Up, m_Down; };
			std::vector<Square> squares;
			for (int y = 0; y < numDown; ++y)
				for (int x = 0; x < numAcross; ++x) squares.push_back({ count(x, y, -1, 0), count(x, y, 1, 0), count(x, y, 0, -1), count(x, y, 0, 1) });

			const auto plates = std::make_shared<Plates>(size);
			Grid grid(size);
			for (int y = 0; y < size; ++y)
				for (int x = 0; x < size; ++x)
				{
					const float u = (x + 0.5f) * numAcross / size, v = (y + 0.5f) * numDown / size;
					const Square &square = squares[int(v) * numAcross + int(u)];
					const size_t i = grid.GetIndex(x, y);
					plates->m_Across.m_Values[i] = across * std::min(square.m_Left + u - int(u), square.m_Right + 1 - (u - int(u)));
					plates->m_Down.m_Values[i] = down * std::min(square.m_Up + v - int(v), square.m_Down + 1 - (v - int(v)));
					plates->m_Number[i] = rows[int(v)][int(u)];
					grid.m_Values[i] = Clamp01((plates->GetToBorder(i) - gap / 2) * size / ioSheet.m_Width + 0.5f);
				}
			ioSheet.m_Plates = plates;
			ioSheet.m_IsOnPlates = true;
			return grid;
		}
	};

	template <class Function> Grid FillPlates(const Sheet &inSheet, const Function &inValueAt)
	{
		if (inSheet.m_Plates == nullptr) throw std::runtime_error("there are no plates yet");
		Grid grid(inSheet.m_Size);
		for (size_t i = 0; i < grid.m_Values.size(); ++i) grid.m_Values[i] = inValueAt(*inSheet.m_Plates, i);
		return grid;
	}

	/// Some of the plates, by their letters; without any each one gets a value of its own
	struct Plate : Pattern
	{
		FIELD(std::string, only);

		Grid Make(Sheet &ioSheet) const override
		{
			return FillPlates(ioSheet, [&](const Plates &inPlates, size_t i) { return only.empty()? Chance(inPlates.m_Number[i], 0, seed) : only.find(inPlates.m_Number[i]) != only.npos? 1 : 0; });
		}
	};

	/// 1 at the border of a plate, 0 further inside
	struct Borders : Pattern
	{
		FIELD(float, reach, 0.05f);

		Grid Make(Sheet &ioSheet) const override
		{
			return FillPlates(ioSheet, [&](const Plates &inPlates, size_t i) { return std::max(0.0f, 1 - inPlates.GetToBorder(i) / reach); });
		}
	};

	/// In the corners of plates
	struct Screws : Pattern
	{
		FIELD(float, radius, 0.015f);
		FIELD(float, inset, 0.045f);

		Grid Make(Sheet &ioSheet) const override
		{
			return FillPlates(ioSheet, [&](const Plates &inPlates, size_t i)
			{
				const Vec2 away{ inPlates.m_Across.m_Values[i] - inset, inPlates.m_Down.m_Values[i] - inset };
				return std::max(0.0f, 1 - away.GetLength() / radius);
			});
		}
	};
}

// ---- Reading

static std::map<std::string_view, NewPattern> &GetKinds() { static std::map<std::string_view, NewPattern> kinds; return kinds; }
bool AddPattern(const char *inName, NewPattern inNew) { return GetKinds().emplace(inName, inNew).second; }

static const bool cAreAdded[] =
{
	AddPattern<Part>("part"), AddPattern<Fade>("fade"),
	AddPattern<Noise>("noise"), AddPattern<Cells>("cells"), AddPattern<Scratches>("scratches"),
	AddPattern<Stripes>("stripes"), AddPattern<Lozenges>("lozenges"), AddPattern<Weave>("weave"),
	AddPattern<PlatesElement>("plates"), AddPattern<Plate>("plate"), AddPattern<Borders>("borders"), AddPattern<Screws>("screws"),
};

std::unique_ptr<Pattern> ReadPattern(const FieldReader &inReader)
{
	const auto kind = GetKinds().find(inReader.m_Node.name());
	if (kind == GetKinds().end())
	{
		std::string names;
		for (const auto &[name, make] : GetKinds()) names += Text(names.empty()? "" : ", ", name);
		throw std::runtime_error(Text("there is no such pattern; there are: ", names));
	}
	return kind->second(inReader);
}

}
