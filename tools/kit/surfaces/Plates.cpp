#include "tools/kit/surfaces/Pattern.h"
#include <stdexcept>

// Metal plates, and patterns that depend on them

namespace Painting
{

namespace
{
	/// The arrangement of plates, as one letter for each small square
	class Plan
	{
	public:
		explicit Plan(const std::vector<std::string> &inRows) : m_Rows(inRows)
		{
			if (m_Rows.empty() || m_Rows[0].empty())
				throw std::runtime_error("the plan has a letter for each little square of a plate, and its rows are parted by commas");
			for (const std::string &row : m_Rows)
				if (row.size() != m_Rows[0].size()) throw std::runtime_error("all rows of a plan are equally long");
		}
		int GetAcross() const												{ return int(m_Rows[0].size()); }
		int GetDown() const													{ return int(m_Rows.size()); }
		char GetLetter(int inX, int inY) const								{ return m_Rows[(inY + GetDown()) % GetDown()][(inX + GetAcross()) % GetAcross()]; }

		/// Returns how many squares of the same plate follow in one direction
		int Count(int inX, int inY, int inRight, int inDown) const
		{
			int count = 0;
			const int most = std::max(GetAcross(), GetDown());
			while (count < most && GetLetter((inX + (count + 1) * inRight) % GetAcross(), (inY + (count + 1) * inDown) % GetDown()) == GetLetter(inX, inY))
				++count;
			return count;
		}

	private:
		const std::vector<std::string> &m_Rows;
	};

	/// Divides the surface into plates. Patterns after this element know the plates' borders
	struct PlatesElement : Pattern
	{
		FIELD(std::vector<std::string>, plan);
		FIELD(float, gap, 0.012f);

		Grid Make(Sheet &ioSheet) const override
		{
			const auto plates = std::make_shared<Plates>(ioSheet.m_Size);
			const Plan letters(plan);
			for (int y = 0; y < letters.GetDown(); ++y)
				for (int x = 0; x < letters.GetAcross(); ++x) Measure(ioSheet, letters, x, y, *plates);
			ioSheet.m_Plates = plates;
			ioSheet.m_IsOnPlates = true;

			Grid grid(ioSheet.m_Size);
			for (size_t i = 0; i < grid.m_Values.size(); ++i) grid.m_Values[i] = Clamp01(ioSheet.ToPixels(plates->GetToBorder(i) - gap / 2) + 0.5f);
			return grid;
		}

		/// Measures the distances to the borders for all pixels of one square
		static void Measure(const Sheet &inSheet, const Plan &inPlan, int inX, int inY, Plates &outPlates)
		{
			const int size = inSheet.m_Size, across = inPlan.GetAcross(), down = inPlan.GetDown();
			const int left = inPlan.Count(inX, inY, -1, 0);
			const int right = inPlan.Count(inX, inY, 1, 0);
			const int up = inPlan.Count(inX, inY, 0, -1);
			const int below = inPlan.Count(inX, inY, 0, 1);
			for (int y = size * inY / down; y < size * (inY + 1) / down; ++y)
				for (int x = size * inX / across; x < size * (inX + 1) / across; ++x)
				{
					const float u = (x + 0.5f) * across / size - inX, v = (y + 0.5f) * down / size - inY;
					const size_t i = outPlates.m_Across.GetIndex(x, y);
					outPlates.m_Across.m_Values[i] = inSheet.m_Width / across * std::min(left + u, right + 1 - u);
					outPlates.m_Down.m_Values[i] = inSheet.m_Width / down * std::min(up + v, below + 1 - v);
					outPlates.m_Number[i] = inPlan.GetLetter(inX, inY);
				}
		}
	};

	template <class Function> Grid FillPlates(const Sheet &inSheet, const Function &inValueAt)
	{
		if (inSheet.m_Plates == nullptr) throw std::runtime_error("there are no plates yet");
		Grid grid(inSheet.m_Size);
		for (size_t i = 0; i < grid.m_Values.size(); ++i) grid.m_Values[i] = inValueAt(*inSheet.m_Plates, i);
		return grid;
	}

	/// Selects the plates whose letters are in "only". If "only" is empty, each letter gets a random value
	struct Plate : Pattern
	{
		FIELD(std::string, only);

		Grid Make(Sheet &ioSheet) const override
		{
			return FillPlates(ioSheet, [&](const Plates &inPlates, size_t i)
			{
				return only.empty()? Chance(inPlates.m_Number[i], 0, seed) : only.find(inPlates.m_Number[i]) != only.npos? 1 : 0;
			});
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

	/// Screws in the corners of plates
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

	const bool cAreAdded[] = { AddPattern<PlatesElement>("plates"), AddPattern<Plate>("plate"), AddPattern<Borders>("borders"), AddPattern<Screws>("screws") };
}

}
