#include "tools/kit/figures/Body.h"

// Coats and aprons: strips of cloth that hang from the hips, each over the leg on its side

Vec3 Body::FindClothEnd(const ModelRecipe &inRecipe, int inNode)
{
	for (const ModelRecipe::Node &other : inRecipe.m_Nodes)
		if (other.m_Parent == inNode) return other.m_Place.m_Position;
	return inRecipe.m_Nodes[inNode].m_Place.m_Position;
}

/// Moves a point of the cloth out of the leg on its side, and off the floor. Who lies has it over his thighs, or below them
Vec3 Body::PushOut(const std::vector<Pose> &inWorld, const Vec3 &inOutside, const Vec3 &inPoint, float inLying) const
{
	static constexpr float cAbove = 0.02f, cThick = 0.015f;				// Metres that the cloth keeps from the floor and from the leg
	const Quat hips = inWorld[GetHips()].m_Rotation;
	const float onTop = SmoothStep(0, 1, ((hips * inOutside).y - 0.2f) / 0.5f);
	Vec3 point = inPoint;
	for (int foot = 0; foot < int(m_Nodes.size()); ++foot)
	{
		if (!IsFoot(foot)) continue;
		const int shin = m_Nodes[foot].m_Parent, thigh = m_Nodes[shin].m_Parent;
		if (m_Nodes[thigh].m_Rest.m_Position.x * inOutside.x < 0) continue;
		for (const auto &[bone, end] : { std::pair(thigh, shin), std::pair(shin, foot) })
		{
			const Vec3 from = inWorld[bone].m_Position, way = inWorld[end].m_Position - from;
			const float along = (point - from).Dot(way) / way.GetLengthSquared();
			// Cloth that hangs past an end of the bone isn't held by it
			const float isHeld = bone == thigh? SmoothStep(1, 0, (along - 1) / 0.3f) : SmoothStep(0, 1, along / 0.25f);
			const float counts = isHeld * (1 - inLying * (bone == thigh? 1 - onTop : 1));
			const Vec3 standing = Quat::FromTo(hips * -cUp, way) * hips * inOutside;	// Without the twist of the leg
			const Vec3 out = Lerp(standing, cUp, inLying * onTop).GetNormalized();
			const float sunk = m_Nodes[bone].m_Thick + cThick - (point - from - way * Clamp01(along)).Dot(out);
			point += out * (std::max(0.0f, sunk) * counts);
		}
	}
	point.y = std::max(point.y, cAbove);
	return point;
}

/// Turns cloth around its own length when its owner lies, so that it spreads on the floor: below him, or over his legs
static Quat LayFlat(const Quat &inHips, const Vec3 &inOutside, const Vec3 &inAlong, const Quat &inTurn, float inLying)
{
	const auto getAcross = [&inAlong](const Vec3 &inV) { return (inV - inAlong * inV.Dot(inAlong)).GetNormalized(); };
	const float rises = (inHips * inOutside).y;								// What lies at his side shows its inside when he lies on his back
	const Vec3 outside = rises > (std::abs(rises) < 0.5f? (inHips * cForward).y : 0)? cUp : -cUp;
	return Slerp({ }, Quat::FromTo(getAcross(inTurn * inOutside), getAcross(outside)), inLying) * inTurn;
}

void Body::HangCloth(std::vector<Pose> &ioLocal) const
{
	static constexpr float cLimp = 0.75f, cLimpOnFloor = 0.45f;				// 0: it stays as it was sewn; 1: it hangs straight down
	static constexpr int cTimes = 8;
	std::vector<Pose> world(m_Nodes.size());
	for (int i = 0; i < int(m_Nodes.size()); ++i)
	{
		const int parent = m_Nodes[i].m_Parent;
		world[i] = parent < 0? ioLocal[i] : world[parent] * ioLocal[i];
	}
	const Quat hips = world[GetHips()].m_Rotation;
	const float lying = SmoothStep(0, 1, (0.6f - std::abs((hips * cUp).y)) / 0.4f), limp = Lerp(cLimp, cLimpOnFloor, lying);
	for (int i = 0; i < int(m_Nodes.size()); ++i)
	{
		const int parent = m_Nodes[i].m_Parent;
		if (!IsCloth(i)) continue;
		world[i] = world[parent] * ioLocal[i];
		if (!IsCloth(parent)) continue;

		const Vec3 joint = world[i].m_Position, sewn = world[parent].m_Rotation * m_Nodes[i].m_ClothEnd;
		const float length = sewn.GetLength();
		Vec3 way = Lerp(sewn, -cUp * length, limp).GetNormalized();
		for (int times = 0; times < cTimes; ++times)
			for (float part : { 0.5f, 1.0f })
				way = (PushOut(world, m_Nodes[i].m_Outside, joint + way * (length * part), lying) - joint).GetNormalized();
		world[i].m_Rotation = LayFlat(hips, m_Nodes[i].m_Outside, way, Quat::FromTo(sewn, way) * world[parent].m_Rotation, lying);
		ioLocal[i].m_Rotation = (world[parent].m_Rotation.GetInverse() * world[i].m_Rotation).GetNormalized();
	}
}
