#include "engine/light/TriangleTree.h"

static float Get(const Vec3 &inV, int inAxis) { return (&inV.x)[inAxis]; }
static Vec3 GetCenter(const TriangleTree::Triangle &inTriangle) { return inTriangle.m_Corner + (inTriangle.m_ToSecond + inTriangle.m_ToThird) / 3; }

static Bounds GetBounds(const TriangleTree::Triangle &inTriangle)
{
	Bounds bounds;
	bounds.Add(inTriangle.m_Corner);
	bounds.Add(inTriangle.m_Corner + inTriangle.m_ToSecond);
	bounds.Add(inTriangle.m_Corner + inTriangle.m_ToThird);
	return bounds;
}

void TriangleTree::Build()
{
	m_Nodes.clear();
	if (m_Triangles.empty()) return;
	m_Nodes.reserve(m_Triangles.size() * 2);
	m_Nodes.emplace_back();
	Split(0, 0, uint32_t(m_Triangles.size()));
}

void TriangleTree::Split(uint32_t inNode, uint32_t inBegin, uint32_t inEnd)
{
	static constexpr uint32_t cEnough = 4;
	Bounds bounds, centers;
	for (uint32_t i = inBegin; i < inEnd; ++i)
	{
		bounds.Add(GetBounds(m_Triangles[i]));
		centers.Add(GetCenter(m_Triangles[i]));
	}
	m_Nodes[inNode] = { bounds.m_Min, bounds.m_Max, inBegin, inEnd - inBegin };
	if (inEnd - inBegin <= cEnough) return;
	const uint32_t middle = Part(inBegin, inEnd, centers), first = uint32_t(m_Nodes.size());
	m_Nodes[inNode].m_First = first;
	m_Nodes[inNode].m_Count = 0;
	m_Nodes.resize(first + 2);
	Split(first, inBegin, middle);
	Split(first + 1, middle, inEnd);
}

/// Where a ray meets the fewest triangles: tried at eleven places along each axis
uint32_t TriangleTree::Part(uint32_t inBegin, uint32_t inEnd, const Bounds &inCenters)
{
	static constexpr int cBins = 12;
	auto getSurface = [](const Bounds &inBounds) { const Vec3 d = inBounds.m_Max - inBounds.m_Min; return inBounds.IsEmpty()? 0 : d.x * d.y + d.y * d.z + d.z * d.x; };
	float least = 1e30f, border = 0;
	int axis = -1;
	for (int a = 0; a < 3; ++a)
	{
		const float from = Get(inCenters.m_Min, a), width = Get(inCenters.m_Max, a) - from;
		if (width < 1e-5f) continue;
		struct { Bounds m_Bounds; int m_Count = 0; } bins[cBins];
		for (uint32_t i = inBegin; i < inEnd; ++i)
		{
			auto &bin = bins[std::min(cBins - 1, int((Get(GetCenter(m_Triangles[i]), a) - from) / width * cBins))];
			bin.m_Bounds.Add(GetBounds(m_Triangles[i]));
			++bin.m_Count;
		}
		float above[cBins];
		Bounds bounds;
		int count = 0;
		for (int i = cBins - 1; i > 0; --i)
		{
			bounds.Add(bins[i].m_Bounds);
			count += bins[i].m_Count;
			above[i] = count > 0? getSurface(bounds) * float(count) : 1e30f;
		}
		bounds = { };
		count = 0;
		for (int i = 1; i < cBins; ++i)
		{
			bounds.Add(bins[i - 1].m_Bounds);
			count += bins[i - 1].m_Count;
			const float cost = count > 0? getSurface(bounds) * float(count) + above[i] : 1e30f;
			if (cost < least) { least = cost; axis = a; border = from + width * float(i) / cBins; }
		}
	}
	const auto begin = m_Triangles.begin();
	const uint32_t middle = axis < 0? inBegin : uint32_t(std::partition(begin + inBegin, begin + inEnd, [&](const Triangle &inTriangle) { return Get(GetCenter(inTriangle), axis) < border; }) - begin);
	return middle == inBegin || middle == inEnd? (inBegin + inEnd) / 2 : middle;
}
