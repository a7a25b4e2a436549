#include "tools/kit/surfaces/Pattern.h"

// Patterns that start from a point: splashes and rays

namespace Painting
{

namespace
{
	/// A splash that is thick in the middle, with drops around and runs below. Its values exceed 1 where it is thick
	struct Splash : Pattern
	{
		FIELD(Vec2, at);
		FIELD(float, radius, 0.2f);											///< Greatest distance to which drops fly, in metres
		FIELD(float, pool, 1);												///< Size of the thick part in the middle
		FIELD(int, drops, 120);
		FIELD(int, runs, 0);												///< Number of runs that flow down from the splash
		FIELD(float, turn, 0);												///< Middle of the fan in which drops fly: 0 is right, 90 is down
		FIELD(float, spread, 360);											///< Angle of the fan in which drops fly, in degrees

		Grid Make(Sheet &ioSheet) const override
		{
			Grid grid(ioSheet.m_Size);
			int next = 0;
			auto chance = [&]() { return Chance(next++, drops, seed + 50); };
			for (int i = 0; i < 36; ++i)
			{
				const float way = chance() * 2 * cPi, away = chance() * 0.5f;
				Add(ioSheet, grid, at + Vec2{ std::cos(way), std::sin(way) } * (away * pool * radius), (0.06f + 0.14f * chance() * chance()) * pool * radius,
					{ 1, 0 });
			}
			for (int i = 0; i < drops; ++i)
			{
				const float way = ToRadians(turn + (chance() - 0.5f) * spread), away = 0.98f - (0.98f - 0.3f * pool) * std::sqrt(chance());
				Add(ioSheet, grid, at + Vec2{ std::cos(way), std::sin(way) } * (away * radius),
					(0.008f + 0.035f * chance() * chance()) * (1.2f - away) * radius, { std::cos(way), std::sin(way) });
			}
			for (int i = 0; i < runs; ++i)
			{
				const float x = (chance() - 0.5f) * 0.7f;
				const float length = 0.3f + 1.1f * chance();
				const float thin = 0.014f + 0.012f * chance();
				const float turns = chance() * 6;
				for (float y = 0; y < length; y += 0.012f)
					Add(ioSheet, grid, at + Vec2{ x + 0.008f * std::sin(y * 9 + turns), y + 0.1f } * radius, thin * (1.1f - 0.6f * y / length) * radius,
						{ 0, 1 });
				Add(ioSheet, grid, at + Vec2{ x + 0.008f * std::sin(length * 9 + turns), length + 0.1f } * radius, thin * 1.5f * radius, { 0, 1 });
			}
			return grid;
		}

		/// Adds a drop, which is longer in the direction of its flight
		static void Add(const Sheet &inSheet, Grid &ioGrid, const Vec2 &inAt, float inRadius, const Vec2 &inWay)
		{
			const Vec2 middle = (inSheet.m_Corner + inAt) * (inSheet.m_Size / inSheet.m_Width);
			const float radius = std::max(0.8f, inSheet.ToPixels(inRadius)), reach = radius * 3.5f;
			for (int y = int(middle.y - reach); y <= middle.y + reach; ++y)
				for (int x = int(middle.x - reach); x <= middle.x + reach; ++x)
				{
					const Vec2 away{ x + 0.5f - middle.x, y + 0.5f - middle.y };
					const float along = (away.x * inWay.x + away.y * inWay.y) / 1.7f, aside = away.x * inWay.y - away.y * inWay.x;
					ioGrid.At(x, y) += std::exp(-1.4f * (along * along + aside * aside) / (radius * radius));
				}
		}
	};

	/// Rays around a centre, with random lengths and widths
	struct Rays : Pattern
	{
		FIELD(Vec2, at);
		FIELD(float, radius, 0.2f);
		FIELD(int, count, 9);
		FIELD(float, wide, 17);												///< Degrees from a ray's middle to its side, at the ray's root

		Grid Make(Sheet &ioSheet) const override
		{
			Grid grid(ioSheet.m_Size);
			grid.Fill([&](int inX, int inY)
			{
				const Vec2 away = (ioSheet.ToMetres(inX, inY) - at) * (1 / radius);
				const float distance = away.GetLength(), turn = ToDegrees(std::atan2(away.y, away.x));
				float most = 0;
				for (int i = 0; i < count; ++i)
				{
					const float left = 1 - distance / (0.55f + 0.45f * Chance(i, 1, seed));
					const float aside = std::abs(SignedAngle(turn - (i + 0.7f * Chance(i, 0, seed)) * 360 / count));
					if (left > 0) most = std::max(most, left * Clamp01(1 - aside / (wide * left + 1)));
				}
				return most;
			});
			return grid;
		}
	};

	const bool cAreAdded[] = { AddPattern<Splash>("splash"), AddPattern<Rays>("rays") };
}

}
