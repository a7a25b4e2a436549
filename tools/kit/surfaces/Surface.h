#pragma once
#include "engine/core/Math.h"
#include <string>
#include <vector>

/// What a recipe in content/Surfaces paints: a square that repeats without seams
struct Surface
{
	struct Point
	{
		Color			m_Color{ 0.5f, 0.5f, 0.5f, 1 };						///< As the display shows it. Alpha: what isn't cut out
		float			m_Height = 0;										///< Metres above the plane
		float			m_Gloss = 0.3f, m_Metal = 0;
	};
	const Point &		At(int inX, int inY) const							{ return m_Points[size_t(inY & (m_Size - 1)) * size_t(m_Size) + size_t(inX & (m_Size - 1))]; }	///< The first row is the top one

	int					m_Size = 512;										///< Pixels, a power of two
	float				m_Width = 2;										///< Metres that they cover
	std::vector<Point>	m_Points;
};

/// A pixel of a picture called NAME.relief: normal in red and green, gloss in blue, metal in alpha. Steep places are less glossy, or sparks would dance on them
Color					GetRelief(const Vec2 &inNormal, float inGloss, float inMetal);

/// content/Surfaces/NAME.surface. Throws what is wrong; mistakes inside are logged
Surface					PaintSurface(std::string_view inName);

/// What a recipe calls a part of its picture: a sign, a splash
struct SurfacePart
{
	Vec2				m_From, m_To;										///< Corners, 0 to 1
	Vec2				m_Size;												///< Metres
};
SurfacePart				FindSurfacePart(std::string_view inSurface, std::string_view inPart);	///< Throws what is wrong
