#pragma once
#include "engine/core/Math.h"
#include <array>
#include <span>
#include <vector>

class Sculpture;

/// Two triangles that lie in one plane, face the same way and cover each other: which one is seen changes from pixel to pixel
struct CoplanarPair
{
	uint32_t			m_First, m_Second;									///< Indices of the triangles, the lower index first
	Vec3				m_At;												///< The middle of the area that both triangles cover
	float				m_Area;												///< Size of the area that both triangles cover, in square metres
};
std::vector<CoplanarPair> FindCoplanar(std::span<const std::array<Vec3, 3>> inTriangles);

/// Moves faces of different shapes slightly out of their common plane, so that the later shape covers the earlier one, as paint would
void					PartCoplanar(Sculpture &ioSculpture);
