#pragma once
#include "engine/core/Math.h"
#include <string>
#include <vector>

/// The result of a recipe in content/Surfaces: a square texture that repeats without seams
struct Surface
{
	struct Point
	{
		Color			m_Color{ 0.5f, 0.5f, 0.5f, 1 };						///< In sRGB, not in linear light. Alpha is 0 where the surface is cut out
		float			m_Height = 0;										///< Metres above the plane
		float			m_Gloss = 0.3f, m_Metal = 0;
	};
	/// The first row is the top one
	const Point &		At(int inX, int inY) const	{ return m_Points[size_t(inY & (m_Size - 1)) * size_t(m_Size) + size_t(inX & (m_Size - 1))]; }

	int					m_Size = 512;										///< Pixels, a power of two
	float				m_Width = 2;										///< Metres that the picture covers
	std::vector<Point>	m_Points;
};

/// Returns a pixel for a picture called NAME.relief: normal in red and green, gloss
/// in blue, metal in alpha. Steep places are less glossy, since they would sparkle
Color					GetRelief(const Vec2 &inNormal, float inGloss, float inMetal);

/// Paints content/Surfaces/NAME.surface. Throws when the file or its outermost element is faulty, but only logs mistakes in patterns
Surface					PaintSurface(std::string_view inName);

/// A part of a picture to which a recipe gives a name, such as a sign or a splash
struct SurfacePart
{
	Vec2				m_From, m_To;										///< Two opposite corners, as fractions of the picture's size
	Vec2				m_Size;												///< Metres
};
SurfacePart				FindSurfacePart(std::string_view inSurface, std::string_view inPart);	///< Throws when there is no such part
