#include "tools/kit/figures/Body.h"
#include "engine/core/Text.h"
#include <stdexcept>

Body::Body(const ModelRecipe &inRecipe)
{
	for (const ModelRecipe::Node &from : inRecipe.m_Nodes)
	{
		Node &node = m_Nodes.emplace_back(Node{ from.m_Name, from.m_Parent, from.m_Place, { } });
		for (int x = -1; x <= 1; ++x)
			for (int y = -1; y <= 1; ++y)
				for (int z = -1; z <= 1; ++z)
				{
					const Vec3 way{ float(x), float(y), float(z) };
					const auto &corners = from.m_Shape.m_Corners;
					const auto farthest = std::max_element(corners.begin(), corners.end(), [&way](const auto &inA, const auto &inB) { return inA.m_Position.Dot(way) < inB.m_Position.Dot(way); });
					if (farthest != corners.end()) node.m_Hull.push_back(farthest->m_Position);
				}
	}
	for (size_t i = 0; i < m_Nodes.size(); ++i)
	{
		const int parent = m_Nodes[i].m_Parent;
		if (parent < 0) continue;
		if (IsFoot(int(i)) || IsHand(int(i)))
		{
			if (m_Nodes[parent].m_Parent <= 0) throw std::runtime_error(Text("\"", m_Nodes[i].m_Name, "\" needs two nodes above it that bend"));
			m_Nodes[i].m_Limb = m_Nodes[parent].m_Limb = m_Nodes[m_Nodes[parent].m_Parent].m_Limb = int(i);
		}
		else if (m_Nodes[parent].m_Limb == parent) m_Nodes[i].m_Limb = parent;	// Fingers
	}
}

int Body::Find(std::string_view inName) const
{
	const auto found = std::find_if(m_Nodes.begin(), m_Nodes.end(), [inName](const Node &inNode) { return inNode.m_Name == inName; });
	return found == m_Nodes.end()? -1 : int(found - m_Nodes.begin());
}

void Body::Place(std::vector<Pose> &ioWorld, const std::vector<Pose> &inLocal, int inFrom) const
{
	std::vector<bool> hangs(m_Nodes.size());
	for (int i = inFrom; i < int(m_Nodes.size()); ++i)
	{
		const int parent = m_Nodes[i].m_Parent;
		hangs[i] = i == inFrom || (parent >= 0 && hangs[parent]);
		if (hangs[i]) ioWorld[i] = parent < 0? inLocal[i] : ioWorld[parent] * inLocal[i];
	}
}

float Body::GetLowest(const std::vector<Pose> &inWorld, int inNode) const
{
	float lowest = 1e30f;
	for (const Vec3 &corner : m_Nodes[inNode].m_Hull) lowest = std::min(lowest, (inWorld[inNode] * corner).y);
	return lowest;
}

/// Of the stretched limb
float Body::GetLength(int inEnd) const { return m_Nodes[inEnd].m_Rest.m_Position.GetLength() + m_Nodes[m_Nodes[inEnd].m_Parent].m_Rest.m_Position.GetLength(); }

void Body::SetWorldTurn(std::vector<Pose> &ioWorld, std::vector<Pose> &ioLocal, int inNode, const Quat &inTurn) const
{
	ioLocal[inNode].m_Rotation = (ioWorld[m_Nodes[inNode].m_Parent].m_Rotation.GetInverse() * inTurn).GetNormalized();
	Place(ioWorld, ioLocal, inNode);
}

// ---- Legs

/// The sole stands on its place. With its heel up it stands on the toes, with its toes up on the heel
Body::Standing Body::Stand(int inFoot, const NodeValues &inValues, float inPitch) const
{
	Bounds sole;
	for (const Vec3 &corner : m_Nodes[inFoot].m_Hull) sole.Add(corner);
	const Vec3 pivot{ 0, sole.m_Min.y, inPitch > 0? sole.m_Max.z * 0.85f : sole.m_Min.z * 0.85f };
	const Quat yaw = Quat::FromEuler({ 0, inValues.m_Yaw, 0 }), turn = Quat::FromEuler({ inPitch, inValues.m_Yaw, 0 });
	return { inValues.m_Place + yaw * Vec3{ 0, 0, pivot.z } - turn * pivot, turn };
}

/// Which way a knee leaves the straight line. Where it would sink into the floor it turns aside
static Vec3 KeepAboveFloor(const Vec3 &inOut, const Vec3 &inAhead, float inBend, float inHeight, float inSide)
{
	static constexpr float cThick = 0.085f;
	if (inHeight + inOut.y * inBend >= cThick || inBend < 0.001f) return inOut;
	const Vec3 above = cUp - inAhead * inAhead.y;
	const float steep = above.GetLength();
	if (steep < 0.1f) return inOut;
	const Vec3 up = above / steep, side = inAhead.Cross(up);
	const float high = std::clamp((cThick - inHeight) / inBend / steep, -1.0f, 1.0f);
	return up * high + side * std::copysign(std::sqrt(1 - high * high), side.x * inSide);
}

void Body::PlaceLeg(std::vector<Pose> &ioWorld, std::vector<Pose> &ioLocal, int inFoot, const NodeValues &inValues) const
{
	const int shin = m_Nodes[inFoot].m_Parent, thigh = m_Nodes[shin].m_Parent, hips = m_Nodes[thigh].m_Parent;
	const float upper = m_Nodes[shin].m_Rest.m_Position.GetLength(), lower = m_Nodes[inFoot].m_Rest.m_Position.GetLength(), longest = (upper + lower) * 0.992f;
	const Vec3 from = ioWorld[thigh].m_Position;
	float pitch = inValues.m_Pitch;
	Standing standing = Stand(inFoot, inValues, pitch);
	for (int i = 0; i < 24 && pitch >= 0 && pitch < 50 && GetDistance(from, standing.m_Ankle) > longest; ++i) standing = Stand(inFoot, inValues, pitch += 2);	// The heel comes up when the body has moved on

	const Vec3 way = standing.m_Ankle - from;
	const float distance = std::clamp(way.GetLength(), std::abs(upper - lower) + 0.01f, longest);
	const Vec3 ahead = way.GetNormalized(), front = ioWorld[hips].m_Rotation * cForward + standing.m_Turn * cForward * 0.6f + ioWorld[hips].m_Rotation * cUp * 0.15f;
	const float along = (distance * distance + upper * upper - lower * lower) / (2 * distance), bend = std::sqrt(std::max(0.0f, upper * upper - along * along));
	const Vec3 out = KeepAboveFloor((front - ahead * front.Dot(ahead)).GetNormalized(), ahead, bend, from.y + ahead.y * along, inValues.m_Place.x - ioWorld[hips].m_Position.x);
	const Vec3 knee = from + ahead * along + out * bend, ankle = from + ahead * distance;
	const Quat down = Quat::LookAt(-cUp, cForward).GetInverse();
	const Pose before = ioLocal[thigh], beforeShin = ioLocal[shin], beforeFoot = ioLocal[inFoot];
	SetWorldTurn(ioWorld, ioLocal, thigh, Quat::LookAt(knee - from, out) * down);
	SetWorldTurn(ioWorld, ioLocal, shin, Quat::LookAt(ankle - knee, out) * down);
	SetWorldTurn(ioWorld, ioLocal, inFoot, standing.m_Turn);
	if (inValues.m_Reach >= 1) return;
	ioLocal[thigh].m_Rotation = Slerp(before.m_Rotation, ioLocal[thigh].m_Rotation, inValues.m_Reach);
	ioLocal[shin].m_Rotation = Slerp(beforeShin.m_Rotation, ioLocal[shin].m_Rotation, inValues.m_Reach);
	ioLocal[inFoot].m_Rotation = Slerp(beforeFoot.m_Rotation, ioLocal[inFoot].m_Rotation, inValues.m_Reach);
	Place(ioWorld, ioLocal, thigh);
}

// ---- Arms

/// Moves the hand there, and the elbow as little as that needs
void Body::PlaceArm(std::vector<Pose> &ioWorld, std::vector<Pose> &ioLocal, int inHand, const Vec3 &inPlace) const
{
	const int fore = m_Nodes[inHand].m_Parent, arm = m_Nodes[fore].m_Parent;
	const float upper = m_Nodes[fore].m_Rest.m_Position.GetLength(), lower = m_Nodes[inHand].m_Rest.m_Position.GetLength();
	const Quat hand = ioWorld[inHand].m_Rotation;
	const Vec3 from = ioWorld[arm].m_Position, way = inPlace - from, ahead = way.GetNormalized();
	const float distance = std::clamp(way.GetLength(), std::abs(upper - lower) + 0.05f, (upper + lower) * 0.995f);
	const Vec3 behind = ioWorld[fore].m_Position - from + ioWorld[m_Nodes[arm].m_Parent].m_Rotation * Vec3{ from.x > ioWorld[0].m_Position.x? 0.04f : -0.04f, 0.02f, -0.08f };
	const Vec3 out = (behind - ahead * behind.Dot(ahead)).GetNormalized();
	const float along = (distance * distance + upper * upper - lower * lower) / (2 * distance), bend = std::sqrt(std::max(0.0f, upper * upper - along * along));
	const Vec3 elbow = from + ahead * along + out * bend, wrist = from + ahead * distance;
	SetWorldTurn(ioWorld, ioLocal, arm, Quat::FromTo(ioWorld[fore].m_Position - from, elbow - from) * ioWorld[arm].m_Rotation);
	SetWorldTurn(ioWorld, ioLocal, fore, Quat::FromTo(ioWorld[inHand].m_Position - elbow, wrist - elbow) * ioWorld[fore].m_Rotation);
	SetWorldTurn(ioWorld, ioLocal, inHand, Slerp(ioWorld[inHand].m_Rotation, hand, 0.5f));
}

// ---- All

std::vector<Pose> Body::Solve(const std::vector<NodeValues> &inValues) const
{
	std::vector<Pose> local, world(m_Nodes.size());
	for (size_t i = 0; i < m_Nodes.size(); ++i) local.push_back({ m_Nodes[i].m_Rest.m_Position + inValues[i].m_Move, m_Nodes[i].m_Rest.m_Rotation * Quat::FromEuler(inValues[i].m_Turn), m_Nodes[i].m_Rest.m_Scale });
	Place(world, local, 0);

	const size_t hips = m_Nodes.size() > 1? 1 : 0;							// All hangs on the first node that the recipe makes
	float sunk = 0;
	for (size_t i = 0; i < m_Nodes.size(); ++i) if (m_Nodes[i].m_Limb < 0) sunk = std::max(sunk, -GetLowest(world, int(i)));
	local[hips].m_Position.y += sunk;
	Place(world, local, 0);

	for (size_t i = 0; i < m_Nodes.size(); ++i)								// Whoever stands wide sinks until both feet are on the floor
	{
		if (!IsFoot(int(i)) || inValues[i].m_Reach <= 0) continue;
		const Vec3 from = world[m_Nodes[m_Nodes[i].m_Parent].m_Parent].m_Position, way = from - Stand(int(i), inValues[i], std::max(inValues[i].m_Pitch, 26.0f)).m_Ankle;
		const float length = GetLength(int(i)) * 0.99f, level = way.x * way.x + way.z * way.z;
		const float highest = std::sqrt(std::max(0.0f, length * length - level));
		if (way.y <= highest || inValues[i].m_Pitch < 0) continue;
		local[hips].m_Position.y -= std::min(0.15f, way.y - highest) * inValues[i].m_Reach;
		Place(world, local, 0);
	}
	for (size_t i = 0; i < m_Nodes.size(); ++i) if (IsFoot(int(i)) && inValues[i].m_Reach > 0) PlaceLeg(world, local, int(i), inValues[i]);
	for (size_t i = 0; i < m_Nodes.size(); ++i)
	{
		if (!IsHand(int(i))) continue;
		if (inValues[i].m_Reach > 0) PlaceArm(world, local, int(i), Lerp(world[i].m_Position, inValues[i].m_Place, inValues[i].m_Reach));
		for (int times = 0; times < 3; ++times)
		{
			float low = 0;
			for (size_t k = 0; k < m_Nodes.size(); ++k) if (m_Nodes[k].m_Limb == int(i)) low = std::min(low, GetLowest(world, int(k)));
			if (low < -0.004f) PlaceArm(world, local, int(i), world[i].m_Position - Vec3{ 0, low, 0 });
		}
	}
	return local;
}
