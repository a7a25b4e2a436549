#include "tools/kit/surfaces/Pattern.h"
#include <stdexcept>

// Simple shapes, for grooves and signs

namespace Painting
{

namespace
{
	/// A rectangle of a picture. Patterns inside are measured from its corner, and end at its borders
	struct Part : Pattern
	{
		FIELD(std::string, name);
		FIELD(Vec2, at);
		FIELD(Vec2, size);

		Grid Make(Sheet &ioSheet) const override
		{
			ioSheet.m_Corner = ioSheet.m_Corner + at;
			ioSheet.m_PartSize = size;
			if (size == Vec2()) return Grid(ioSheet.m_Size, 1);
			Grid grid(ioSheet.m_Size);
			grid.Fill([&](int inX, int inY) { const Vec2 p = ioSheet.ToMetres(inX, inY); return p.x > 0 && p.y > 0 && p.x < size.x && p.y < size.y? 1 : 0; });
			return grid;
		}
	};

	/// A gradient: 0 at the top, and 1 at a distance of the picture's width from there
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

	struct Form : Pattern
	{
		FIELD(Vec2, at);
		FIELD(float, line, 0);												///< Above 0: only the outline is drawn, with this width
		FIELD(float, soft, 0);												///< Metres from the outline to the full effect
		FIELD(int, count, 1);												///< Number of copies. "step" leads from each copy to the next
		FIELD(Vec2, step);

		/// Draws a shape. inInside returns how far a point lies within the outline. inLow and inHigh are the corners of its bounds
		template <class Function> Grid Draw(const Sheet &inSheet, const Vec2 &inLow, const Vec2 &inHigh, const Function &inInside) const
		{
			Grid grid(inSheet.m_Size);
			const float pixel = inSheet.m_Width / inSheet.m_Size;
			for (int i = 0; i < count; ++i)
			{
				const Vec2 corner = at + step * float(i);
				const Vec2 low = (inSheet.m_Corner + corner + inLow) * (1 / pixel);
				const Vec2 high = (inSheet.m_Corner + corner + inHigh) * (1 / pixel);
				for (int y = int(std::floor(low.y)) - 1; y <= high.y + 1; ++y)
					for (int x = int(std::floor(low.x)) - 1; x <= high.x + 1; ++x)
					{
						const float inside = inInside(inSheet.ToMetres(x, y) - corner);
						float shown = Clamp01(soft > pixel? inside / soft : inside / pixel + 0.5f);
						if (line > 0) shown = std::min(shown, Clamp01((line - inside) / pixel + 0.5f));
						float &value = grid.At(x, y);
						value = std::max(value, shown);
					}
			}
			return grid;
		}
	};

	/// A rectangle, whose upper right and lower left corner can be cut off, as on signs and screens
	struct Rect : Form
	{
		FIELD(Vec2, size, 0.1f, 0.1f);
		FIELD(float, cut, 0);

		Grid Make(Sheet &ioSheet) const override
		{
			return Draw(ioSheet, { }, size, [this](const Vec2 &inAt)
			{
				const Vec2 rest = size - inAt;
				const float inside = std::min({ inAt.x, inAt.y, rest.x, rest.y });
				return cut > 0? std::min({ inside, (inAt.x + rest.y - cut) * 0.7071f, (rest.x + inAt.y - cut) * 0.7071f }) : inside;
			});
		}
	};

	struct Disc : Form
	{
		FIELD(float, radius, 0.1f);

		Grid Make(Sheet &ioSheet) const override
		{
			return Draw(ioSheet, { -radius, -radius }, { radius, radius }, [this](const Vec2 &inAt) { return radius - inAt.GetLength(); });
		}
	};

	float GetDistance(const Vec2 &inAt, const Vec2 &inFrom, const Vec2 &inTo)	///< Returns the distance from the line between two points
	{
		const Vec2 way = inTo - inFrom, to = inAt - inFrom;
		return (to - way * Clamp01((to.x * way.x + to.y * way.y) / std::max(1e-12f, way.x * way.x + way.y * way.y))).GetLength();
	}

	/// A shape with straight sides
	struct Outline : Form
	{
		FIELD(std::vector<Vec2>, points);

		Grid Make(Sheet &ioSheet) const override
		{
			if (points.size() < 3) throw std::runtime_error("an outline has at least 3 points");
			Vec2 low = points[0], high = points[0];
			for (const Vec2 &p : points) { low = { std::min(low.x, p.x), std::min(low.y, p.y) }; high = { std::max(high.x, p.x), std::max(high.y, p.y) }; }
			return Draw(ioSheet, low, high, [this](const Vec2 &inAt)
			{
				float away = 1e9f;
				bool isInside = false;
				for (size_t i = 0, before = points.size() - 1; i < points.size(); before = i++)
				{
					const Vec2 &a = points[before], &b = points[i];
					away = std::min(away, GetDistance(inAt, a, b));
					if ((a.y > inAt.y) != (b.y > inAt.y) && inAt.x < a.x + (b.x - a.x) * (inAt.y - a.y) / (b.y - a.y)) isInside = !isInside;
				}
				return isInside? away : -away;
			});
		}
	};

	/// A bent line
	struct Path : Form
	{
		FIELD(std::vector<Vec2>, points);
		FIELD(float, width, 0.01f);

		Grid Make(Sheet &ioSheet) const override
		{
			if (points.size() < 2) throw std::runtime_error("a path has at least 2 points");
			Vec2 low = points[0], high = points[0];
			for (const Vec2 &p : points) { low = { std::min(low.x, p.x), std::min(low.y, p.y) }; high = { std::max(high.x, p.x), std::max(high.y, p.y) }; }
			const Vec2 half{ width / 2, width / 2 };
			return Draw(ioSheet, low - half, high + half, [this](const Vec2 &inAt)
			{
				float away = 1e9f;
				for (size_t i = 1; i < points.size(); ++i) away = std::min(away, GetDistance(inAt, points[i - 1], points[i]));
				return width / 2 - away;
			});
		}
	};

	/// The symbol for biological hazards: three open rings around a fourth one
	struct Biohazard : Form
	{
		FIELD(float, radius, 0.1f);

		Grid Make(Sheet &ioSheet) const override
		{
			return Draw(ioSheet, { -radius, -radius }, { radius, radius }, [this](const Vec2 &inAt)
			{
				const Vec2 p = inAt * (1 / radius);
				float rings = -1, gaps = -1, near = 9;
				for (int i = 0; i < 3; ++i)
				{
					const float turn = ToRadians(i * 120 - 90.0f);
					const Vec2 way{ std::cos(turn), std::sin(turn) };
					const float away = (p - way * 0.42f).GetLength();
					const float along = p.x * way.x + p.y * way.y;
					const float aside = std::abs(p.x * way.y - p.y * way.x);
					rings = std::max(rings, std::min(0.47f - away, (p - way * 0.55f).GetLength() - 0.37f));
					near = std::min(near, away);
					gaps = std::max({ gaps, std::min({ along, 0.3f - along, 0.045f - aside }), std::min(along - 0.75f, 0.12f - aside) });
				}
				const float middle = p.GetLength(), ring = std::min({ middle - 0.48f, 0.58f - middle, near - 0.52f });
				return radius * std::max(std::min({ rings, -gaps, middle - 0.11f }), ring);
			});
		}
	};

	const bool cAreAdded[] =
	{
		AddPattern<Part>("part"), AddPattern<Fade>("fade"),
		AddPattern<Rect>("rect"), AddPattern<Disc>("disc"), AddPattern<Outline>("outline"), AddPattern<Path>("path"), AddPattern<Biohazard>("biohazard"),
	};
}

}
