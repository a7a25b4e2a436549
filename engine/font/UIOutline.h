#pragma once
#include "engine/core/Math.h"
#include <vector>

/// Closed lines, and how far points are from them: letters and painted sprites become pictures through it
class UIOutline
{
public:
	void				MoveTo(const Vec2 &inTo);							///< Closes the line before and begins another one
	void				LineTo(const Vec2 &inTo);
	void				CurveTo(const Vec2 &inControl, const Vec2 &inTo);
	void				CurveTo(const Vec2 &inControlA, const Vec2 &inControlB, const Vec2 &inTo);
	void				Close()												{ if (m_Pen != m_Start) LineTo(m_Start); }

	struct Grid
	{
		Vec2			m_Start;											///< The first of its points; the rows follow each other downwards
		float			m_Step;
		int				m_Width, m_Height;
	};
	std::vector<float>	GetDistances(const Grid &inGrid, float inReach) const;	///< Above 0 inside the outline, and never more than the reach

private:
	struct Line { Vec2 m_From, m_To; };

	std::vector<Line>	m_Lines;
	Vec2				m_Start, m_Pen;
};
