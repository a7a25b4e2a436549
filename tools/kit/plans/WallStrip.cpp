#include "tools/kit/plans/WallStrip.h"
#include <algorithm>
#include <cmath>

void WallStrip::Add(const Stance &inFace, float inLeft, float inRight)
{
	m_Pieces.push_back({ inFace, inLeft, inRight, m_Length });
	m_Length += inRight - inLeft;
}

WallStrip::Spot WallStrip::Find(float inAlong) const
{
	const float along = inAlong - std::floor(inAlong / m_Length) * m_Length;
	const auto piece = std::prev(std::ranges::upper_bound(m_Pieces, along, { }, &Piece::m_From));
	return { size_t(piece - m_Pieces.begin()), piece->m_Left + along - piece->m_From };
}

Pose WallStrip::GetPlane(const Piece &inPiece, float inUp) const
{
	return { inPiece.m_Face.Raised(inUp > m_Wall? m_Wall : 0).m_At, Quat::FromEuler({ GetPitch(inUp), inPiece.m_Face.m_Yaw, 0 }) };
}

Vec3 WallStrip::GetPlace(const Vec2 &inAt, float inOut) const
{
	const Spot spot = Find(inAt.x);
	return GetPlane(m_Pieces[spot.m_Piece], inAt.y) * Vec3{ spot.m_Right, GetUpOnPlane(inAt.y), -inOut };
}
