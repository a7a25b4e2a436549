#include "engine/widgets/UIGeometry.h"

void UIGeometry::Begin(const Pose &inPose, const Vec2 &inCorner, const Color &inColor, const UIHalfPlane *inClips, size_t inNumClips)
{
	m_Vertices.clear();
	m_Corner = inPose * Vec3{ inCorner.x, inCorner.y, 0 };
	m_Right = inPose.m_Rotation * Vec3{ inPose.m_Scale.x, 0, 0 };
	m_Down = inPose.m_Rotation * Vec3{ 0, -inPose.m_Scale.y, 0 };
	m_Pixels = { std::abs(inPose.m_Scale.x), std::abs(inPose.m_Scale.y) };
	m_Color = inColor;
	m_PackedColor = inColor.Pack();
	m_Clips = inClips;
	m_NumClips = inNumClips;
}

float UIGeometry::GetSnap(float inDown) const
{
	if (m_Down.x != 0 || m_Down.y == 0) return 0;
	const float y = m_Corner.y + m_Down.y * inDown;
	return (std::round(y) - y) / m_Down.y;
}

void UIGeometry::AddPicture(const Vec2 &inMin, const Vec2 &inMax, const Vec2 &inPictureMin, const Vec2 &inPictureMax)
{
	AddQuad({ inMin, { inMax.x, inMin.y }, inMax, { inMin.x, inMax.y } },
		{ inPictureMin, { inPictureMax.x, inPictureMin.y }, inPictureMax, { inPictureMin.x, inPictureMax.y } });
}

void UIGeometry::AddLetter(const Vec2 &inMin, const Vec2 &inMax, const Vec2 &inPictureMin, const Vec2 &inPictureMax, const Vec2 &inEdge, const Color &inColor)
{
	Add({ inMin, { inMax.x, inMin.y }, inMax, { inMin.x, inMax.y } },
		{ inPictureMin, { inPictureMax.x, inPictureMin.y }, inPictureMax, { inPictureMin.x, inPictureMax.y } }, inEdge, inColor.Pack());
}

void UIGeometry::Add(const Vec2 (&inPlaces)[4], const Vec2 (&inPictures)[4], const Vec2 &inEdge, uint32_t inColor)
{
	UIVertex corners[4];
	for (int i = 0; i < 4; ++i) corners[i] = { m_Corner + m_Right * inPlaces[i].x + m_Down * inPlaces[i].y, inPictures[i], inEdge, inColor };
	for (size_t c = 0; c < m_NumClips; ++c)
		for (const UIVertex &corner : corners)
			if (m_Clips[c].GetDistance(corner.m_Place) < 0) return AddClipped(corners);
	m_Vertices.insert(m_Vertices.end(), corners, corners + 4);
}

void UIGeometry::AddClipped(const UIVertex (&inCorners)[4])
{
	static std::vector<UIVertex> polygon, cut;
	polygon.assign(inCorners, inCorners + 4);
	for (size_t c = 0; c < m_NumClips && !polygon.empty(); ++c)
	{
		cut.clear();
		const UIVertex *from = &polygon.back();
		float fromDistance = m_Clips[c].GetDistance(from->m_Place);
		for (const UIVertex &to : polygon)
		{
			const float toDistance = m_Clips[c].GetDistance(to.m_Place);
			if ((fromDistance < 0) != (toDistance < 0))
			{
				const float part = fromDistance / (fromDistance - toDistance);
				UIVertex &between = cut.emplace_back(to);
				between.m_Place = from->m_Place + (to.m_Place - from->m_Place) * part;
				between.m_Picture = from->m_Picture + (to.m_Picture - from->m_Picture) * part;
			}
			if (toDistance >= 0) cut.push_back(to);
			from = &to;
			fromDistance = toDistance;
		}
		std::swap(polygon, cut);
	}
	for (size_t i = 1; i + 1 < polygon.size(); i += 2)				// Each quad covers two triangles of the polygon. The last quad may cover only one
		for (const size_t corner : { size_t(0), i, i + 1, std::min(i + 2, polygon.size() - 1) }) m_Vertices.push_back(polygon[corner]);
}
