#include "tools/kit/models/Unrolling.h"
#include <algorithm>
#include <numeric>

static Vec2 GetTurned(const Vec2 &inV, const Vec2 &inTurn) { return { inV.x * inTurn.x - inV.y * inTurn.y, inV.x * inTurn.y + inV.y * inTurn.x }; }

/// The turn from one direction to another
static Vec2 GetTurn(const Vec2 &inFrom, const Vec2 &inTo)
{
	const Vec2 turn{ inFrom.x * inTo.x + inFrom.y * inTo.y, inFrom.x * inTo.y - inFrom.y * inTo.x };
	const float length = turn.GetLength();
	return length > 0? turn * (1 / length) : Vec2{ 1, 0 };
}

Unrolling::Unrolling(const std::vector<Vec3> &inPoints, const std::vector<uint32_t> &inIndices)
	: m_Points(inPoints), m_Indices(inIndices), m_Triangles(inIndices.size() / 3), m_PinsOf(inPoints.size())
{
	static constexpr int cLastTimes = 200;
	for (size_t i = 0; i < m_Triangles.size(); ++i) Measure(i);
	std::vector<size_t> order(m_Triangles.size());
	std::iota(order.begin(), order.end(), size_t(0));
	std::ranges::stable_sort(order, std::less(), [this](size_t inTriangle) { return m_Triangles[inTriangle].m_Normal.z; });
	for (const size_t triangle : order)
		if (!m_Triangles[triangle].IsPlaced()) PlaceAllFrom(triangle);
	Relax(cLastTimes);
}

std::array<Vec2, 3> Unrolling::GetUVs(size_t inTriangle) const
{
	const int *const pins = m_Triangles[inTriangle].m_Pins;
	return { m_Pins[size_t(pins[0])].m_At, m_Pins[size_t(pins[1])].m_At, m_Pins[size_t(pins[2])].m_At };
}

void Unrolling::Measure(size_t inTriangle)
{
	Triangle &triangle = m_Triangles[inTriangle];
	const Vec3 &a = m_Points[GetPoint(inTriangle, 0)], &b = m_Points[GetPoint(inTriangle, 1)], &c = m_Points[GetPoint(inTriangle, 2)];
	triangle.m_Middle = (a + b + c) / 3;
	triangle.m_Normal = ((b - a) * 1e3f).Cross((c - a) * 1e3f).GetNormalized();
	const Quat toFront = Quat::FromTo(triangle.m_Normal, -cForward);
	for (int i = 0; i < 3; ++i)
	{
		const Vec3 corner = toFront * (m_Points[GetPoint(inTriangle, i)] - triangle.m_Middle);
		triangle.m_Corners[i] = { corner.x, -corner.y };
		m_Sides[{ GetPoint(inTriangle, i), GetPoint(inTriangle, i + 1) }] = { inTriangle, i };
	}
}

// ---- Placing

void Unrolling::PlaceAllFrom(size_t inTriangle)
{
	Triangle &first = m_Triangles[inTriangle];
	for (int i = 0; i < 3; ++i) first.m_Pins[i] = FindPin(GetPoint(inTriangle, i), Vec2{ first.m_Middle.x, -first.m_Middle.y } + first.m_Corners[i], 0);
	Finish(inTriangle, 0);
	while (!m_Edges.empty())
	{
		const Edge edge = m_Edges.top();
		m_Edges.pop();
		PlaceBeyond(edge);
	}
}

void Unrolling::PlaceBeyond(const Edge &inEdge)
{
	static constexpr float cSlack = 1.2f;									// As a part of the triangle's size. More gives fewer cuts, and stretches more
	const Triangle &from = m_Triangles[inEdge.m_Triangle];
	const auto [number, side] = m_Sides.at({ GetPoint(inEdge.m_Triangle, inEdge.m_Side + 1), GetPoint(inEdge.m_Triangle, inEdge.m_Side) });
	Triangle &next = m_Triangles[number];
	if (next.IsPlaced()) return;
	const int first = side, second = (side + 1) % 3, third = (side + 2) % 3;
	next.m_Pins[first] = from.m_Pins[(inEdge.m_Side + 1) % 3];
	next.m_Pins[second] = from.m_Pins[inEdge.m_Side];
	const Vec2 at = m_Pins[size_t(next.m_Pins[first])].m_At;
	const Vec2 along = next.m_Corners[second] - next.m_Corners[first], up = next.m_Corners[third] - next.m_Corners[first];
	const Vec2 turn = GetTurn(along, m_Pins[size_t(next.m_Pins[second])].m_At - at);
	const float size = std::sqrt(std::abs(along.x * up.y - along.y * up.x));
	next.m_Pins[third] = FindPin(GetPoint(number, third), at + GetTurned(up, turn), size * cSlack);
	Finish(number, inEdge.m_Way);
}

/// Returns the point's nearest pin, or a new one if none is near enough
int Unrolling::FindPin(uint32_t inPoint, const Vec2 &inAt, float inSlack)
{
	int nearest = -1;
	for (const int pin : m_PinsOf[inPoint])
		if (const float far = (m_Pins[size_t(pin)].m_At - inAt).GetLength(); far < inSlack)
		{
			inSlack = far;
			nearest = pin;
		}
	if (nearest >= 0) return nearest;
	m_PinsOf[inPoint].push_back(int(m_Pins.size()));
	m_Pins.push_back({ inAt, { } });
	return m_PinsOf[inPoint].back();
}

void Unrolling::Finish(size_t inTriangle, float inWay)
{
	static constexpr float cWayBehind = 6;									// Triangles that face backwards come later, so that cuts end up there
	static constexpr int cTimes = 10;
	Triangle &triangle = m_Triangles[inTriangle];
	Turn(triangle);
	for (int i = 0; i < 3; ++i)
	{
		m_Pins[size_t(triangle.m_Pins[i])].m_Corners.emplace_back(inTriangle, i);
		const auto next = m_Sides.find({ GetPoint(inTriangle, i + 1), GetPoint(inTriangle, i) });
		if (next == m_Sides.end()) continue;
		const Triangle &beyond = m_Triangles[next->second.first];
		const float way = GetDistance(triangle.m_Middle, beyond.m_Middle) * (1 + cWayBehind * std::max(0.0f, beyond.m_Normal.z));
		m_Edges.push({ inWay + way, inTriangle, i });
	}
	if (++m_NumPlaced < m_NumRelaxed + m_NumRelaxed / 10 + 10) return;
	m_NumRelaxed = m_NumPlaced;
	Relax(cTimes);
}

// ---- Spreading what doesn't fit over all triangles

void Unrolling::Relax(int inTimes)
{
	for (int i = 0; i < inTimes; ++i)
	{
		for (Triangle &triangle : m_Triangles)
			if (triangle.IsPlaced()) Turn(triangle);
		for (Pin &pin : m_Pins) Pull(pin);
	}
}

/// Turns the triangle as its pins lie now
void Unrolling::Turn(Triangle &ioTriangle) const
{
	Vec2 sum;
	for (int i = 0; i < 3; ++i)
	{
		const Vec2 &corner = ioTriangle.m_Corners[i];
		sum = sum + GetTurned(m_Pins[size_t(ioTriangle.m_Pins[i])].m_At, { corner.x, -corner.y });
	}
	ioTriangle.m_Turn = GetTurn({ 1, 0 }, sum);
}

/// Moves the pin to where its triangles, in their true shape, would have it
void Unrolling::Pull(Pin &ioPin) const
{
	Vec2 sum;
	for (const auto &[number, corner] : ioPin.m_Corners)
	{
		const Triangle &triangle = m_Triangles[number];
		for (int other = 0; other < 3; ++other)
			if (other != corner)
				sum = sum + m_Pins[size_t(triangle.m_Pins[other])].m_At + GetTurned(triangle.m_Corners[corner] - triangle.m_Corners[other], triangle.m_Turn);
	}
	if (!ioPin.m_Corners.empty()) ioPin.m_At = sum * (0.5f / float(ioPin.m_Corners.size()));
}
