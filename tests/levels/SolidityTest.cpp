#include "engine/harness/Rehearsal.h"
#include "engine/picture/Renderer.h"
#include "game/core/levels/LevelLoaderData.h"
#include "tests/levels/WalkedGround.h"
#include "tests/support/WorldTest.h"
#include <array>
#include <map>
#include <unordered_map>

namespace
{
	/// The surfaces of all that never moves, by cells of space
	class StillSurfaces
	{
	public:
		StillSurfaces()
		{
			for (const MeshRenderer *renderer : World::FindAll<MeshRenderer>())
				if (renderer->m_IsStatic && renderer->m_Mesh) Add(*renderer);
		}

		/// The thing in which a point lies: its surface is seen from behind all around. Null in the open, and for what is thinner than a head
		const Renderer *FindAround(const Vec3 &inPoint) const
		{
			static constexpr int cNumLines = 4, cMostOpen = 1;					// Where shapes overlap, one may hide another's surface
			static constexpr float cThick = 0.25f;
			const Renderer *found = nullptr;
			int numOpen = 0, numThick = 0;
			for (int i = 0; i < cNumLines; ++i)
			{
				const float angle = cPi * (float(i) + 0.3f) / cNumLines;
				const Vec3 way{ std::cos(angle), 0, std::sin(angle) };
				const Hit ahead = FindFromBehind(inPoint, way), back = FindFromBehind(inPoint, -way);
				numOpen += (ahead.m_Renderer == nullptr) + (back.m_Renderer == nullptr);
				if (numOpen > cMostOpen) return nullptr;
				numThick += ahead.m_Distance + back.m_Distance > cThick;
				if (ahead.m_Renderer != nullptr) found = ahead.m_Renderer;
			}
			return numThick > 1? found : nullptr;
		}

	private:
		struct Triangle { Vec3 m_A, m_B, m_C; const Renderer *m_Renderer; };
		struct Hit { const Renderer *m_Renderer; float m_Distance; };			///< m_Renderer is null when its front was hit, or nothing

		static constexpr float cCell = 0.5f, cReach = 1.5f;						// Metres

		static int GetCell(float inPlace) { return int(std::floor(inPlace / cCell)); }
		static uint64_t GetKey(int inX, int inY, int inZ) { return uint64_t(uint16_t(inX)) << 32 | uint64_t(uint16_t(inY)) << 16 | uint16_t(inZ); }

		void Add(const Renderer &inRenderer)
		{
			const Pose &pose = inRenderer.GetObject().GetPose();
			const Mesh &mesh = *inRenderer.m_Mesh;
			const bool isMirrored = pose.m_Scale.x * pose.m_Scale.y * pose.m_Scale.z < 0;
			for (size_t i = 0; i + 2 < mesh.m_Indices.size(); i += 3)
			{
				const auto getCorner = [&](size_t inCorner) { return pose * mesh.m_Positions[mesh.m_Indices[i + inCorner]]; };
				Triangle triangle{ getCorner(0), getCorner(1), getCorner(2), &inRenderer };
				if (isMirrored) std::swap(triangle.m_B, triangle.m_C);
				Bounds bounds;
				for (const Vec3 &corner : { triangle.m_A, triangle.m_B, triangle.m_C }) bounds.Add(corner);
				for (int x = GetCell(bounds.m_Min.x); x <= GetCell(bounds.m_Max.x); ++x)
					for (int y = GetCell(bounds.m_Min.y); y <= GetCell(bounds.m_Max.y); ++y)
						for (int z = GetCell(bounds.m_Min.z); z <= GetCell(bounds.m_Max.z); ++z) m_Cells[GetKey(x, y, z)].push_back(triangle);
			}
		}

		/// The nearest surface along a level way
		Hit FindFromBehind(const Vec3 &inFrom, const Vec3 &inWay) const
		{
			Hit nearest{ nullptr, cReach };
			uint64_t last = 0;
			for (float part = 0; part <= nearest.m_Distance; part += cCell / 4)
			{
				const Vec3 at = inFrom + inWay * part;
				const uint64_t key = GetKey(GetCell(at.x), GetCell(at.y), GetCell(at.z));
				const auto cell = m_Cells.find(key);
				if (std::exchange(last, key) == key || cell == m_Cells.end()) continue;
				for (const Triangle &triangle : cell->second) Meet(triangle, inFrom, inWay, nearest);
			}
			return nearest;
		}

		static void Meet(const Triangle &inTriangle, const Vec3 &inFrom, const Vec3 &inWay, Hit &ioNearest)
		{
			const Vec3 ab = inTriangle.m_B - inTriangle.m_A, ac = inTriangle.m_C - inTriangle.m_A, side = inWay.Cross(ac);
			const float depth = ab.Dot(side);
			if (std::abs(depth) < 1e-9f) return;
			const Vec3 way = inFrom - inTriangle.m_A, up = way.Cross(ab);
			const float u = way.Dot(side) / depth, v = inWay.Dot(up) / depth, distance = ac.Dot(up) / depth;
			if (u < 0 || v < 0 || u + v > 1 || distance <= 0 || distance >= ioNearest.m_Distance) return;
			const bool isBehind = ab.Cross(ac).Dot(inWay) > 0;
			ioNearest = { isBehind? inTriangle.m_Renderer : nullptr, distance };
		}

		std::unordered_map<uint64_t, std::vector<Triangle>> m_Cells;
	};

	std::vector<std::string> GetLevels()
	{
		std::vector<std::string> names;
		using enum LevelLoaderData::LevelTypes;
		for (const EnumNames::Row &level : NamesOf(LevelLoaderData::Levels()).m_Rows)
			if (const auto type = LevelLoaderData::GetLevelType(LevelLoaderData::Levels(level.m_Value)); type == Story || type == Daily || type == Survive)
				names.push_back(level.m_Name);
		return names;
	}

	const struct { std::string m_Level, m_Thing; } cMayBeEntered[] =
	{
		{ "DiveduZered00", "/Deck/Throat/Throat" },							// The mission is over before he lands there
	};

	struct SolidityTest : WorldTest, testing::WithParamInterface<std::string> { };
}

/// Standing or crouching, the player's eyes never get into a thing: it would vanish around him
TEST_P(SolidityTest, NobodyLooksOutOfAThing)
{
	Rehearsal level(GetParam());
	ASSERT_EQ(level.Play("wait 0.1"), "");
	const WalkedGround ground(World::FindTagged("Player")->GetPosition());
	const StillSurfaces surfaces;
	std::map<std::string, Vec3> entered;
	for (const WalkedGround::Place &place : ground.GetPlaces())
		for (const float eyes : { 1.65f, 0.85f })
			if (const Renderer *const thing = surfaces.FindAround(place.m_At + cUp * eyes)) entered[thing->GetObject().GetParent()->GetPath()] = place.m_At;
	for (const auto &[level, thing] : cMayBeEntered)
		if (level == GetParam()) EXPECT_EQ(entered.erase(thing), 1u) << thing << " is no exception any more";
	for (const auto &[thing, at] : entered) ADD_FAILURE() << thing << " can be entered at " << TypeOf<Vec3>().Write(&at) << "; give it a collider";
}

INSTANTIATE_TEST_SUITE_P(Levels, SolidityTest, testing::ValuesIn(GetLevels()), [](const auto &inCase) { return inCase.param; });
