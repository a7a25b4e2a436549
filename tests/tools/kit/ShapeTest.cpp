#include "tools/kit/models/Sculpture.h"
#include <gtest/gtest.h>

static Vec3 GetNormal(const Sculpture &inShape, const Sculpture::Face &inFace)
{
	auto at = [&](uint32_t inCorner) { return inShape.m_Corners[inFace.m_First + inCorner].m_Position; };
	Vec3 sum;
	for (uint32_t i = 2; i < inFace.m_Count; ++i) sum += (at(i - 1) - at(0)).Cross(at(i) - at(0));
	return sum.GetNormalized();
}

/// Every shape, also mirrored and written the wrong way round, shows its faces outwards and its pictures as they were painted
TEST(Shapes, FaceOutwardsAndAreNeverMirrored)
{
	const Vec2 outline[] = { { -1, -1 }, { 1, -1 }, { 1, 1 }, { 0, 0.5f }, { -1, 1 } },
		reversed[] = { { -1, 1 }, { 0, 0.5f }, { 1, 1 }, { 1, -1 }, { -1, -1 } };
	const Vec2 profile[] = { { 0, -1 }, { 1, -1 }, { 1, 1 }, { 0, 1 } };
	const Vec3 path[] = { { 0, 0, -1 }, { 0, 0, 1 } };
	const Vec2 sizes[] = { { 0.5f, 0.7f }, { 0.6f, 0.4f } };
	Vec3 box[8], insideOut[8];
	for (int i = 0; i < 8; ++i)
	{
		box[i] = { i & 1? 1.0f : -1.0f, i & 2? 1.0f : -1.0f, i & 4? 1.0f : -1.0f };
		insideOut[i] = box[i] * Vec3{ -1, 1, 1 };
	}
	for (const float side : { 1.0f, -1.0f })
		for (int kind = 0; kind < 7; ++kind)
		{
			Sculpture shape;
			Brush brush;
			brush.m_Place = Frame::From({ 5, 0, 0 }, Quat::FromEuler({ 20, 30, 0 }), { side, 1, 1 });
			if (kind == 0) shape.AddBlock(brush, box);
			if (kind == 1) shape.AddBlock(brush, insideOut);
			if (kind == 2) shape.AddOutline(brush, outline, 1);
			if (kind == 3) shape.AddOutline(brush, reversed, 1);
			if (kind == 4) shape.AddTurned(brush, profile, 12);
			if (kind == 5) shape.AddTube(brush, path, 0.5f, 8);
			if (kind == 6) shape.AddLimb(brush, path, sizes, 8, 0.5f);
			ASSERT_GT(shape.m_Faces.size(), 6u);
			for (const Sculpture::Face &face : shape.m_Faces)
			{
				const Sculpture::Corner *const c = &shape.m_Corners[face.m_First];
				const Vec3 normal = GetNormal(shape, face), out = c[0].m_Position - Vec3{ 5, 0, 0 };
				if (kind != 2 && kind != 3) EXPECT_GT(normal.Dot(out), 0) << kind << ' ' << side;
				EXPECT_GT(normal.Dot(c[0].m_Normal), 0) << kind << ' ' << side;

				const Vec2 a = c[1].m_UV - c[0].m_UV, b = c[2].m_UV - c[0].m_UV;
				EXPECT_GE(a.x * b.y - a.y * b.x, -1e-6f) << "the picture is mirrored: " << kind << ' ' << side;
			}
		}
}

TEST(Shapes, ATubeIsClosedAtBothEnds)
{
	const Vec3 bent[] = { { 0, 0, 0 }, { 0, 0, 1 }, { 1, 0, 1 } }, ring[] = { { 0, 0, 0 }, { 0, 0, 1 }, { 1, 0, 1 }, { 0, 0, 0 } };
	Sculpture tube, hoop;
	tube.AddTube(Brush(), bent, 0.1f, 8);
	hoop.AddTube(Brush(), ring, 0.1f, 8);
	Vec3 area;																// Of all faces, with their directions: 0 for whatever has no hole
	for (const Sculpture::Face &face : tube.m_Faces)
	{
		const Sculpture::Corner *const corners = &tube.m_Corners[face.m_First];
		for (uint32_t i = 2; i < face.m_Count; ++i)
			area += (corners[i - 1].m_Position - corners[0].m_Position).Cross(corners[i].m_Position - corners[0].m_Position);
	}
	EXPECT_LT(area.GetLength(), 1e-4f);
	EXPECT_EQ(hoop.m_Faces.size(), 3u * 8) << "a ring has no ends";
}

TEST(Shapes, ABentLimbIsNotTwisted)
{
	std::vector<Vec3> ring;
	for (int i = 0; i < 20; ++i) ring.push_back({ std::cos(float(i) * 0.3f), std::sin(float(i) * 0.2f) * 0.2f, std::sin(float(i) * 0.3f) });
	Sculpture shape;
	shape.AddLimb(Brush(), ring, std::vector<Vec2>(ring.size(), Vec2{ 0.2f, 0.2f }), 8, 0);
	float longest = 0;
	for (const Sculpture::Face &face : shape.m_Faces)
		for (uint32_t i = 0; i < face.m_Count; ++i)
		{
			const Sculpture::Corner *const corners = &shape.m_Corners[face.m_First];
			longest = std::max(longest, GetDistance(corners[i].m_Position, corners[(i + 1) % face.m_Count].m_Position));
		}
	EXPECT_LT(longest, 0.42f) << "an edge runs round the limb instead of along it";
}
