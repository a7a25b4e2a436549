#include "engine/widgets/UIOutline.h"

static constexpr int cPartsOfCurve = 6;

void UIOutline::MoveTo(const Vec2 &inTo)
{
	Close();
	m_Start = m_Pen = inTo;
}

void UIOutline::LineTo(const Vec2 &inTo)
{
	const Vec2 along = inTo - m_Pen;
	const float squared = along.x * along.x + along.y * along.y;
	if (squared > 0) m_Lines.push_back({ m_Pen, along, 1 / squared });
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

float UIOutline::GetDistance(const Vec2 &inPoint) const
{
	float nearest = 1e30f;
	int turns = 0;													// Of the lines around the point: any but 0 is inside
	for (const Line &line : m_Lines)
	{
		const Vec2 to = inPoint - line.m_From;
		const float part = std::clamp((to.x * line.m_Along.x + to.y * line.m_Along.y) * line.m_PerLength, 0.0f, 1.0f);
		const Vec2 away = to - line.m_Along * part;
		nearest = std::min(nearest, away.x * away.x + away.y * away.y);
		const bool isUp = line.m_From.y <= inPoint.y, ends = line.m_From.y + line.m_Along.y <= inPoint.y;
		if (isUp != ends && (line.m_Along.x * to.y - line.m_Along.y * to.x > 0) == isUp) turns += isUp? 1 : -1;
	}
	return turns != 0? std::sqrt(nearest) : -std::sqrt(nearest);
}
