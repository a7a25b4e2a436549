#include "tools/kit/figures/Body.h"

// Moves an arm aside when a pose would put it inside the body's own trunk or legs

/// Returns how far a ball must move to leave a part of the body. The nearer the ball is to the middle of this part, the more it moves towards inSide
static Vec3 PushOutOf(const Pose &inPart, const Bounds &inShape, const Vec3 &inPoint, float inRadius, const Vec3 &inSide)
{
	const Vec3 point = inPart.ToLocal(inPoint) - inShape.GetCenter(), half = inShape.GetExtents() + Vec3{ inRadius, inRadius, inRadius };
	const float across = 1 - (point.y / half.y) * (point.y / half.y);		// The part is narrower towards its ends
	if (across <= 0) return { };
	static constexpr float cAside = 0.15f;
	const Vec3 flat{ point.x / half.x, 0, point.z / half.z };
	const float border = std::sqrt(across);
	if (flat.GetLength() >= border) return { };
	const Vec3 to = (flat + inSide * cAside).GetNormalized() * border;
	return inPart.m_Rotation * Vec3{ to.x * half.x - point.x, 0, to.z * half.z - point.z };
}

void Body::KeepArmsOutside(std::vector<Pose> &ioLocal) const
{
	static constexpr float cPressed = 0.02f,								// Metres by which an arm may press into flesh
		cClear = 0.003f;													// Metres. The arm isn't moved by less than this
	static constexpr int cMostSteps = 14;
	Poses poses{ ioLocal, std::vector<Pose>(m_Nodes.size()) };
	Place(poses, 0);
	const float stands = SmoothStep(0, 1, (std::abs((poses.m_World[GetHips()].m_Rotation * cUp).y) - 0.3f) / 0.3f);
	for (int hand = 0; hand < int(m_Nodes.size()) && stands > 0; ++hand)
	{
		if (!IsHand(hand)) continue;
		const int fore = m_Nodes[hand].m_Parent;
		const float side = std::copysign(1.0f, m_Nodes[m_Nodes[fore].m_Parent].m_Rest.m_Position.x);
		for (int step = 0; step < cMostSteps; ++step)
		{
			const Vec3 wrist = poses.m_World[hand].m_Position, elbow = poses.m_World[fore].m_Position;
			const Vec3 fingers = poses.m_World[hand] * Vec3{ 0, -m_Nodes[hand].m_Length, 0 };
			const float thick = m_Nodes[hand].m_Hull.empty()? m_Nodes[fore].m_Thick : m_Nodes[hand].m_Thick;
			Vec3 push;
			for (int part = GetHips(); part < int(m_Nodes.size()); ++part)
			{
				const Node &node = m_Nodes[part];
				const bool isLeg = node.m_Limb >= 0 && IsFoot(node.m_Limb) && part != node.m_Limb;
				const bool isTrunk = node.m_Limb < 0 && !IsGear(part) && !IsHead(part) && node.m_Name != "Neck" && node.m_Name != "Jaw";
				if ((!isLeg && !isTrunk) || node.m_Hull.empty()) continue;
				for (const Vec3 &point : { (wrist + elbow) * 0.5f, wrist, (wrist + fingers) * 0.5f, fingers })
				{
					const Vec3 out = PushOutOf(poses.m_World[part], node.m_Bounds, point, thick * 0.5f - cPressed, { side, 0, 1 });
					if (out.GetLengthSquared() > push.GetLengthSquared()) push = out;
				}
			}
			if (push.GetLength() < cClear) break;
			PlaceArm(poses, hand, wrist + push * stands, 0);
		}
	}
	ioLocal = poses.m_Local;
}
