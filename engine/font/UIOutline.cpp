#include "engine/font/UIOutline.h"

static constexpr int cPartsOfCurve = 6;

void UIOutline::MoveTo(const Vec2 &inTo)
{
	Close();
	m_Start = m_Pen = inTo;
}

void UIOutline::LineTo(const Vec2 &inTo)
{
	m_Lines.push_back({ m_Pen, inTo });
	m_Pen = inTo;
}

void UIOutline::CurveTo(const Vec2 &inControl, const Vec2 &inTo)
{
	const Vec2 from = m_Pen;
	for (int i = 1; i <= cPartsOfCurve; ++i)
	{
		const float t = float(i) / cPartsOfCurve, u = 1 - t;
		LineTo(from * (u * u) + inControl * (2 * u * t) + inTo * (t * t));
	}
}

void UIOutline::CurveTo(const Vec2 &inControlA, const Vec2 &inControlB, const Vec2 &inTo)
{
	const Vec2 from = m_Pen;
	for (int i = 1; i <= cPartsOfCurve; ++i)
	{
		const float t = float(i) / cPartsOfCurve, u = 1 - t;
		LineTo(from * (u * u * u) + inControlA * (3 * u * u * t) + inControlB * (3 * u * t * t) + inTo * (t * t * t));
	}
}

std::vector<float> UIOutline::GetDistances(const Grid &inGrid, float inReach) const
{
	const size_t width = size_t(inGrid.m_Width);
	std::vector<float> distances(width * size_t(inGrid.m_Height), inReach * inReach);		// Squared distances until the last loop, which takes their roots
	// 1 or -1 where a line of the outline crosses a row: the sign tells the line's direction
	std::vector<int> turns(distances.size());
	auto toGrid = [&](float inPlace, float inStart, int inEnd) { return std::clamp(int(std::ceil((inPlace - inStart) / inGrid.m_Step)), 0, inEnd); };
	for (const Line &line : m_Lines)
	{
		const Vec2 along = line.m_To - line.m_From;
		const float squared = along.x * along.x + along.y * along.y, perLength = squared > 0? 1 / squared : 0;
		const auto [left, right] = std::minmax(line.m_From.x, line.m_To.x);
		const auto [top, bottom] = std::minmax(line.m_From.y, line.m_To.y);
		const int endX = toGrid(right + inReach, inGrid.m_Start.x, inGrid.m_Width);
		const int endY = toGrid(bottom + inReach, inGrid.m_Start.y, inGrid.m_Height);
		for (int y = toGrid(top - inReach, inGrid.m_Start.y, inGrid.m_Height); y < endY; ++y)
			for (int x = toGrid(left - inReach, inGrid.m_Start.x, inGrid.m_Width); x < endX; ++x)
			{
				const Vec2 to = inGrid.m_Start + Vec2{ float(x), float(y) } * inGrid.m_Step - line.m_From;
				const Vec2 away = to - along * std::clamp((to.x * along.x + to.y * along.y) * perLength, 0.0f, 1.0f);
				float &distance = distances[size_t(y) * width + size_t(x)];
				distance = std::min(distance, away.x * away.x + away.y * away.y);
			}
		for (int y = toGrid(top, inGrid.m_Start.y, inGrid.m_Height); y < toGrid(bottom, inGrid.m_Start.y, inGrid.m_Height); ++y)
		{
			const float crossing = line.m_From.x + along.x * (inGrid.m_Start.y + float(y) * inGrid.m_Step - line.m_From.y) / along.y;
			if (const int x = toGrid(crossing, inGrid.m_Start.x, inGrid.m_Width); x < inGrid.m_Width)
				turns[size_t(y) * width + size_t(x)] += along.y > 0? 1 : -1;
		}
	}
	for (size_t i = 0, inside = 0; i < distances.size(); ++i)
	{
		inside = (i % width == 0? 0 : inside) + size_t(turns[i]);
		distances[i] = inside != 0? std::sqrt(distances[i]) : -std::sqrt(distances[i]);
	}
	return distances;
}
