#pragma once
#include "engine/core/Math.h"
#include <array>
#include <map>
#include <queue>
#include <vector>

/// Unrolls a surface triangle by triangle, so that a picture runs on over its bends. Where that would stretch the picture too much it is cut,
/// mostly at the back: the front of models looks along -z
class Unrolling
{
public:
						Unrolling(const std::vector<Vec3> &inPoints, const std::vector<uint32_t> &inIndices);
	std::array<Vec2, 3>	GetUVs(size_t inTriangle) const;					///< In metres

private:
	/// A point of the surface in the plane. Along cuts, a point of the surface has several pins
	struct Pin
	{
		Vec2			m_At;
		std::vector<std::pair<size_t, int>> m_Corners;						///< Of triangles: their indices, and 0 to 2
	};
	struct Triangle
	{
		bool			IsPlaced() const									{ return m_Pins[0] >= 0; }

		Vec3			m_Middle, m_Normal;
		Vec2			m_Corners[3];										///< Its true shape, around its middle
		Vec2			m_Turn{ 1, 0 };										///< Cosine and sine of how it is turned in the plane
		int				m_Pins[3]{ -1, -1, -1 };
	};
	struct Edge															///< Of a placed triangle, over which the next one can be placed
	{
		bool			operator < (const Edge &inOther) const				{ return m_Way > inOther.m_Way; }	///< The shortest way comes first

		float			m_Way;												///< From the first triangle to here
		size_t			m_Triangle;
		int				m_Side;
	};

	uint32_t			GetPoint(size_t inTriangle, int inCorner) const		{ return m_Indices[inTriangle * 3 + size_t(inCorner % 3)]; }
	void				Measure(size_t inTriangle);
	void				PlaceAllFrom(size_t inTriangle);
	void				PlaceBeyond(const Edge &inEdge);
	int					FindPin(uint32_t inPoint, const Vec2 &inAt, float inSlack);
	void				Finish(size_t inTriangle, float inWay);
	void				Relax(int inTimes);
	void				Turn(Triangle &ioTriangle) const;
	void				Pull(Pin &ioPin) const;

	const std::vector<Vec3> &m_Points;
	const std::vector<uint32_t> &m_Indices;
	std::vector<Triangle> m_Triangles;
	std::vector<Pin>	m_Pins;
	std::vector<std::vector<int>> m_PinsOf;									///< For each point of the surface
	std::map<std::pair<uint32_t, uint32_t>, std::pair<size_t, int>> m_Sides;	///< The triangle and its side that lead from one point to another
	std::priority_queue<Edge> m_Edges;
	size_t				m_NumPlaced = 0, m_NumRelaxed = 0;
};
