#include "tools/kit/surfaces/Grid.h"

namespace Painting
{

float Grid::Between(float inX, float inY) const
{
	const float left = std::floor(inX), top = std::floor(inY), right = inX - left, down = inY - top;
	const int x = int(left), y = int(top);
	return (At(x, y) * (1 - right) + At(x + 1, y) * right) * (1 - down) + (At(x, y + 1) * (1 - right) + At(x + 1, y + 1) * right) * down;
}

float Chance(int inX, int inY, int inSeed)
{
	uint32_t h = uint32_t(inX) * 374761393u + uint32_t(inY) * 668265263u + uint32_t(inSeed) * 2246822519u;
	h = (h ^ h >> 15) * 2654435761u;
	h = (h ^ h >> 13) * 1274126177u;
	return float((h ^ h >> 16) >> 8) * (1.0f / 16777216);
}

static float Ease(float inPart) { return inPart * inPart * inPart * (inPart * (inPart * 6 - 15) + 10); }

/// Adds one layer of noise: random slopes at the corners of cells, blended between them. Values that a whole row shares are computed once
static void AddClouds(Grid &ioGrid, int inAcross, int inDown, int inSeed, float inStrength)
{
	const int size = ioGrid.m_Size;
	struct Column { int m_Cell; float m_Part, m_Ease; };
	std::vector<Column> columns(size);
	for (int x = 0; x < size; ++x)
	{
		const float at = (x + 0.5f) * inAcross / size;
		columns[x] = { int(at), at - int(at), Ease(at - int(at)) };
	}
	std::vector<Vec2> lines(inAcross + 1);									// For each corner of the cells in this row: slope and height of the noise
	for (int y = 0; y < size; ++y)
	{
		const float at = (y + 0.5f) * inDown / size, part = at - int(at), ease = Ease(part);
		for (int i = 0; i <= inAcross; ++i)
		{
			const float above = Chance(i % inAcross, int(at) % inDown, inSeed) * 2 * cPi;
			const float below = Chance(i % inAcross, (int(at) + 1) % inDown, inSeed) * 2 * cPi;
			lines[i] = Vec2{ std::cos(above), std::sin(above) * part } * (1 - ease) + Vec2{ std::cos(below), std::sin(below) * (part - 1) } * ease;
		}
		float *const row = &ioGrid.m_Values[size_t(y) * size];
		for (int x = 0; x < size; ++x)
		{
			const Column &c = columns[x];
			const Vec2 &left = lines[c.m_Cell], &right = lines[c.m_Cell + 1];
			const float from = left.x * c.m_Part + left.y;
			row[x] += inStrength * (from + (right.x * (c.m_Part - 1) + right.y - from) * c.m_Ease);
		}
	}
}

/// Changes the values so that all from 0 to 1 are equally frequent
static void Spread(Grid &ioGrid)
{
	static constexpr int cSteps = 4096;
	const auto [least, most] = std::minmax_element(ioGrid.m_Values.begin(), ioGrid.m_Values.end());
	const float low = *least, scale = (cSteps - 1) / std::max(1e-9f, *most - low);
	std::vector<float> below(cSteps + 1);
	for (float value : ioGrid.m_Values) below[int((value - low) * scale) + 1] += 1;
	for (int i = 0; i < cSteps; ++i) below[i + 1] += below[i];
	for (float &value : ioGrid.m_Values)
	{
		const float at = (value - low) * scale;
		const int step = int(at);
		value = (below[step] + (below[step + 1] - below[step]) * (at - step)) / below[cSteps];
	}
}

Grid MakeNoise(int inSize, int inCellsAcross, int inCellsDown, int inLayers, int inSeed, bool inHasFolds)
{
	Grid noise(inSize);
	int across = std::max(1, inCellsAcross), down = std::max(1, inCellsDown);
	float strength = 1;
	for (int i = 0; i < inLayers && std::max(across, down) <= inSize / 2; ++i, across *= 2, down *= 2, strength /= 2)
	{
		if (!inHasFolds) { AddClouds(noise, across, down, inSeed * 31 + i, strength); continue; }
		Grid layer(inSize);
		AddClouds(layer, across, down, inSeed * 31 + i, 1);
		for (size_t k = 0; k < noise.m_Values.size(); ++k) noise.m_Values[k] -= std::abs(layer.m_Values[k]) * strength;
	}
	Spread(noise);
	return noise;
}

Grid MakeCells(int inSize, int inCells, int inSeed)
{
	Grid cells(inSize);
	cells.Fill([&](int inX, int inY)
	{
		const Vec2 at = Vec2{ inX + 0.5f, inY + 0.5f } * (float(inCells) / inSize);
		float nearest = 9, next = 9;
		for (int j = int(at.y) - 1; j <= int(at.y) + 1; ++j)
			for (int i = int(at.x) - 1; i <= int(at.x) + 1; ++i)
			{
				const int column = (i + inCells) % inCells, row = (j + inCells) % inCells;
				const float away = (Vec2{ i + Chance(column, row, inSeed), j + Chance(column, row, inSeed + 1) } - at).GetLength();
				if (away < nearest) { next = nearest; nearest = away; }
				else next = std::min(next, away);
			}
		return 1 - std::min(1.0f, next - nearest);
	});
	return cells;
}

Grid MakeScratches(int inSize, int inCount, float inLength, int inSeed)
{
	Grid scratches(inSize);
	for (int i = 0; i < inCount; ++i)
	{
		auto chance = [&](int inWhat) { return Chance(i, inWhat, inSeed); };
		Vec2 at = Vec2{ chance(0), chance(1) } * float(inSize);
		const float strength = 0.2f + 0.8f * chance(2), bend = (chance(3) - 0.5f) * 5 / inSize;
		const int length = 8 + int(chance(4) * chance(4) * inLength * inSize);
		float turn = chance(5) * 2 * cPi;
		for (int k = 0; k < length; ++k, turn += bend)
		{
			at = at + Vec2{ std::cos(turn), std::sin(turn) };
			const int x = int(std::floor(at.x)), y = int(std::floor(at.y));
			const float right = at.x - x, down = at.y - y, now = strength * std::sin(cPi * k / length);
			for (int corner = 0; corner < 4; ++corner)						// A point of a thin line lies between four pixels
			{
				float &pixel = scratches.At(x + (corner & 1), y + (corner >> 1));
				pixel = std::max(pixel, now * (corner & 1? right : 1 - right) * (corner & 2? down : 1 - down));
			}
		}
	}
	return scratches;
}

}
