#pragma once
#include "engine/core/Math.h"
#include <vector>

/// Closed lines, and how far a point is from them: letters and painted sprites become pictures through it
class UIOutline
{
public:
	void				MoveTo(const Vec2 &inTo);							///< Closes the line before and begins another
	void				LineTo(const Vec2 &inTo);
	void				CurveTo(const Vec2 &inControl, const Vec2 &inTo);
	void				CurveTo(const Vec2 &inControlA, const Vec2 &inControlB, const Vec2 &inTo);
	void				Close()												{ LineTo(m_Start); }
	float				GetDistance(const Vec2 &inPoint) const;				///< Above 0 inside

private:
	struct Line { Vec2 m_From, m_Along; float m_PerLength; };

	std::vector<Line>	m_Lines;
	Vec2				m_Start, m_Pen;
};
