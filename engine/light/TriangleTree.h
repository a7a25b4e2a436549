#pragma once
#include "engine/core/Math.h"
#include <vector>

/// Many triangles, ordered for rays. Reading is safe from several threads
class TriangleTree
{
public:
	struct Triangle
	{
		Vec3			m_Corner, m_ToSecond, m_ToThird;					///< The normal is the product of both edges
		uint32_t		m_Number;											///< Whatever its owner wants to know it by
	};
	struct Hit
	{
		explicit		operator bool () const								{ return m_Triangle != nullptr; }
		bool			IsFromBehind(const Vec3 &inDirection) const			{ return m_Triangle->m_ToSecond.Cross(m_Triangle->m_ToThird).Dot(inDirection) > 0; }

		const Triangle *m_Triangle = nullptr;
		float			m_Distance = 0;										///< In lengths of the direction
		float			m_Second = 0, m_Third = 0;							///< Shares of these corners at the point
	};

	void				Add(const Vec3 &inA, const Vec3 &inB, const Vec3 &inC, uint32_t inNumber) { m_Triangles.push_back({ inA, inB - inA, inC - inA, inNumber }); }
	void				Build();											///< After the last one
	const std::vector<Triangle> &GetTriangles() const						{ return m_Triangles; }	///< Build orders them anew

	/// The nearest one that inCounts(hit) says counts: grates have holes
	template <class Counts> Hit Cast(const Vec3 &inFrom, const Vec3 &inDirection, float inDistance, const Counts &inCounts) const { return Search<false>(inFrom, inDirection, inDistance, inCounts); }
	Hit					Cast(const Vec3 &inFrom, const Vec3 &inDirection, float inDistance) const { return Cast(inFrom, inDirection, inDistance, [](const Hit &) { return true; }); }
	template <class Counts> bool IsBlocked(const Vec3 &inFrom, const Vec3 &inTo, const Counts &inCounts) const { return bool(Search<true>(inFrom, inTo - inFrom, 0.998f, inCounts)); }
	bool				IsBlocked(const Vec3 &inFrom, const Vec3 &inTo) const { return IsBlocked(inFrom, inTo, [](const Hit &) { return true; }); }

private:
	struct Node
	{
		Vec3			m_Min, m_Max;
		uint32_t		m_First;											///< Triangle, or the first of two nodes
		uint32_t		m_Count;											///< 0: it has nodes
	};
	void				Split(uint32_t inNode, uint32_t inBegin, uint32_t inEnd);
	uint32_t			Part(uint32_t inBegin, uint32_t inEnd, const Bounds &inCenters);
	template <bool cAny, class Counts> Hit Search(const Vec3 &inFrom, const Vec3 &inDirection, float inDistance, const Counts &inCounts) const;

	std::vector<Triangle> m_Triangles;
	std::vector<Node>	m_Nodes;
};

template <bool cAny, class Counts> TriangleTree::Hit TriangleTree::Search(const Vec3 &inFrom, const Vec3 &inDirection, float inDistance, const Counts &inCounts) const
{
	Hit best{ .m_Distance = inDistance };
	if (m_Nodes.empty()) return best;
	const Vec3 inverse{ 1 / inDirection.x, 1 / inDirection.y, 1 / inDirection.z };
	auto getEntry = [&](const Node &inNode)
	{
		const Vec3 a = (inNode.m_Min - inFrom) * inverse, b = (inNode.m_Max - inFrom) * inverse;
		const float enter = std::max(std::max(std::min(a.x, b.x), std::min(a.y, b.y)), std::max(std::min(a.z, b.z), 0.0f));
		const float leave = std::min(std::min(std::max(a.x, b.x), std::max(a.y, b.y)), std::min(std::max(a.z, b.z), best.m_Distance));
		return enter <= leave? enter : 1e30f;
	};
	uint32_t waiting[64];
	int count = 0;
	waiting[count++] = 0;
	while (count > 0)
	{
		const Node &node = m_Nodes[waiting[--count]];
		if (node.m_Count == 0)
		{
			uint32_t near = node.m_First, far = near + 1;
			float toNear = getEntry(m_Nodes[near]), toFar = getEntry(m_Nodes[far]);
			if (toNear > toFar) { std::swap(near, far); std::swap(toNear, toFar); }
			if (toFar < 1e29f) waiting[count++] = far;
			if (toNear < 1e29f) waiting[count++] = near;
			continue;
		}
		for (uint32_t i = node.m_First; i < node.m_First + node.m_Count; ++i)
		{
			const Triangle &triangle = m_Triangles[i];
			const Vec3 p = inDirection.Cross(triangle.m_ToThird);
			const float volume = triangle.m_ToSecond.Dot(p);
			if (std::abs(volume) < 1e-12f) continue;
			const Vec3 way = inFrom - triangle.m_Corner, q = way.Cross(triangle.m_ToSecond);
			const float second = way.Dot(p) / volume, third = inDirection.Dot(q) / volume, distance = triangle.m_ToThird.Dot(q) / volume;
			if (second < 0 || third < 0 || second + third > 1 || distance <= 1e-5f || distance >= best.m_Distance) continue;
			const Hit hit{ &triangle, distance, second, third };
			if (!inCounts(hit)) continue;
			best = hit;
			if (cAny) return best;
		}
	}
	return best;
}
