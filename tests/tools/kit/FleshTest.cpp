#include "engine/core/Resource.h"
#include "tools/kit/models/FleshMesher.h"
#include "tools/kit/models/ModelRecipe.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <map>

struct FleshTest : testing::Test
{
	void					AddBall(const Vec3 &inAt, float inRadius, Flesh::EAction inAction, const char *inSurface, float inBlend = 0.002f)
	{
		m_Flesh->Add({ .m_Action = inAction, .m_Size = { inRadius, inRadius, inRadius }, .m_Blend = inBlend },
			{ .m_Place = Frame::From(inAt), .m_Surface = inSurface });
	}
	std::string				GetSurface(const Vec3 &inPoint) const
	{
		Flesh::Coat coat;
		m_Flesh->GetDistance(inPoint, &coat);
		return m_Flesh->m_Surfaces[size_t(std::ranges::max_element(coat.m_Shares) - coat.m_Shares.begin())];
	}

	std::shared_ptr<Flesh>	m_Flesh = std::make_shared<Flesh>();
};

TEST_F(FleshTest, BlobsMeltOverAGap)
{
	AddBall({ -0.105f, 0, 0 }, 0.1f, Flesh::EAction::Add, "Skin");
	EXPECT_GT(m_Flesh->GetDistance({ }), 0);
	AddBall({ 0.105f, 0, 0 }, 0.1f, Flesh::EAction::Add, "Skin", 0.04f);
	EXPECT_LT(m_Flesh->GetDistance({ }), 0);
	EXPECT_NEAR(m_Flesh->GetDistance({ 0.205f, 0, 0 }), 0, 1e-4f) << "the far side keeps its shape";
}

TEST_F(FleshTest, CutsAndPatchesShowTheirOwnSurface)
{
	AddBall({ }, 0.1f, Flesh::EAction::Add, "Skin");
	AddBall({ 0, 0, 0.1f }, 0.03f, Flesh::EAction::Carve, "Meat");
	AddBall({ 0, 0.1f, 0 }, 0.03f, Flesh::EAction::Patch, "Cloth");
	EXPECT_NEAR(m_Flesh->GetDistance({ 0, 0, 0.07f }), 0, 1e-3f);
	EXPECT_NEAR(m_Flesh->GetDistance({ 0, 0.1f, 0 }), 0, 1e-3f);
	EXPECT_EQ(GetSurface({ 0, 0, 0.07f }), "Meat");
	EXPECT_EQ(GetSurface({ 0, 0.1f, 0 }), "Cloth");
	EXPECT_EQ(GetSurface({ 0.1f, 0, 0 }), "Skin");
}

TEST_F(FleshTest, AMirroredStretchedBallGivesAClosedMeshThatFacesOutwards)
{
	m_Flesh->Add({ .m_Size = { 0.1f, 0.1f, 0.1f } }, { .m_Place = Frame::From({ 1, 0, 0 }, { }, { -2, 1, 1 }) });
	Sculpture shape;
	AddFleshFaces(m_Flesh, 400, shape);
	EXPECT_LE(shape.m_Faces.size(), 400u);

	float volume = 0;														// Right only when no face is missing or turned round
	for (const Sculpture::Face &face : shape.m_Faces)
	{
		const Sculpture::Corner *const corners = &shape.m_Corners[face.m_First];
		volume += corners[0].m_Position.Dot(corners[1].m_Position.Cross(corners[2].m_Position)) / 6;
	}
	const float exact = 4 * cPi / 3 * 0.2f * 0.1f * 0.1f;
	EXPECT_NEAR(volume, exact, exact * 0.08f);
}

static ptrdiff_t CountOpenEdges(const Sculpture &inShape)
{
	using Point = std::array<float, 3>;
	auto getPoint = [&](uint32_t inCorner) { const Vec3 &at = inShape.m_Corners[inCorner].m_Position; return Point{ at.x, at.y, at.z }; };
	std::map<std::pair<Point, Point>, int> sides;							// Triangles on the left of each edge, less those on its right
	for (const Sculpture::Face &face : inShape.m_Faces)
		for (uint32_t i = 0; i < 3 && face.m_Flesh != nullptr; ++i)
		{
			const Point from = getPoint(face.m_First + i), to = getPoint(face.m_First + (i + 1) % 3);
			++sides[{ from, to }];
			--sides[{ to, from }];
		}
	return std::ranges::count_if(sides, [](const auto &inSide) { return inSide.second != 0; });
}

TEST_F(FleshTest, WhatIsLargeAndBlendedHasNoHoles)
{
	AddBall({ }, 1, Flesh::EAction::Add, "Skin");
	AddBall({ 0, 1.2f, 0 }, 0.5f, Flesh::EAction::Add, "Skin", 0.15f);
	Sculpture shape;
	AddFleshFaces(m_Flesh, 300, shape);
	EXPECT_EQ(CountOpenEdges(shape), 0) << "edges with a triangle on one side only";
}

/// Seen from the front, where a picture for each side of a box would have four edges
TEST_F(FleshTest, ThePictureRunsOnOverABall)
{
	AddBall({ }, 1, Flesh::EAction::Add, "Skin");
	Sculpture shape;
	AddFleshFaces(m_Flesh, 400, shape);
	std::map<std::pair<float, float>, Vec2> places;							// Of the points that look forward, by their x and y
	int numCuts = 0;
	for (const Sculpture::Face &face : shape.m_Faces)
		for (uint32_t i = 0; i < 3; ++i)
		{
			const Sculpture::Corner &a = shape.m_Corners[face.m_First + i], &b = shape.m_Corners[face.m_First + (i + 1) % 3];
			if (a.m_Position.z > 0 || b.m_Position.z > 0) continue;
			const auto [place, isNew] = places.try_emplace({ a.m_Position.x, a.m_Position.y }, a.m_UV);
			numCuts += !isNew && place->second != a.m_UV;
			const float stretch = (a.m_UV - b.m_UV).GetLength() / GetDistance(a.m_Position, b.m_Position);
			EXPECT_GT(stretch, 0.5f);
			EXPECT_LT(stretch, 2);
		}
	EXPECT_GT(places.size(), 50u);
	EXPECT_EQ(numCuts, 0);
}

TEST_F(FleshTest, NoModelHasHolesInItsFlesh)
{
	for (const auto &file : std::filesystem::recursive_directory_iterator(PROJECT_CONTENT))
	{
		if (file.path().extension() != ".model" || Resources::ReadFile(file.path().string()).find("<flesh") == std::string::npos) continue;
		const ModelRecipe recipe(file.path().string());
		for (const ModelRecipe::Node &node : recipe.m_Nodes)
			EXPECT_EQ(CountOpenEdges(node.m_Shape), 0) << file.path() << ": blobs that melt into each other bulge out of the mesh's grid";
	}
}
