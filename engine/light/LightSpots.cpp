#include "engine/light/LightSolver.h"
#include "engine/core/Parallel.h"
#include <unordered_map>

static constexpr float cBefore = 0.006f;									// Metres between a face and the spots for which its light is computed

/// Finds a point of a patch at or near a point on its rectangle, and the normal there
static void FindOnPatch(const LightStage::Patch &inPatch, const LightStage::Piece &inPiece, const Vec3 &inPoint, Vec3 &outPlace, Vec3 &outNormal)
{
	float best = -1e30f;
	for (uint32_t i = inPatch.m_FirstIndex; i < inPatch.m_FirstIndex + inPatch.m_NumIndices && best < -1e-4f; i += 3)
	{
		const uint32_t *const at = &inPiece.m_Indices[i];
		const Vec3 &corner = inPiece.m_Positions[at[0]], b = inPiece.m_Positions[at[1]] - corner, c = inPiece.m_Positions[at[2]] - corner,
			way = inPoint - corner;
		const float bb = b.Dot(b);
		const float bc = b.Dot(c);
		const float cc = c.Dot(c);
		const float wb = way.Dot(b);
		const float wc = way.Dot(c);
		const float size = bb * cc - bc * bc;
		if (size < 1e-16f) continue;
		float second = (cc * wb - bc * wc) / size, third = (bb * wc - bc * wb) / size;
		const float inside = std::min({ second, third, 1 - second - third });
		if (inside <= best) continue;
		best = inside;
		second = std::max(second, 0.0f);
		third = std::max(third, 0.0f);
		const float sum = std::max(1.0f, second + third);
		second /= sum;
		third /= sum;
		outPlace = corner + b * second + c * third;
		outNormal = (inPiece.m_Normals[at[0]] * (1 - second - third) + inPiece.m_Normals[at[1]] * second + inPiece.m_Normals[at[2]] * third).GetNormalized();
	}
}

/// Places a spot at each texel
std::vector<LightSolver::Spot> LightSolver::PlaceTexels() const
{
	// The fan of rays for each texel in a square of 4 x 4. Neighbours get fans that differ much
	static constexpr uint8_t cFans[4][4] = { { 0, 8, 2, 10 }, { 12, 4, 14, 6 }, { 3, 11, 1, 9 }, { 15, 7, 13, 5 } };
	std::vector<Spot> spots(m_Stage.m_NumTexels);
	auto getShare = [](int inTexel, int inCount) { return inCount == 1? 0.5f : float(inTexel) / float(inCount - 1); };
	ForAll(m_Stage.m_Patches.size(), [&](size_t inPatch)
	{
		const LightStage::Patch &patch = m_Stage.m_Patches[inPatch];
		const LightStage::Piece &piece = m_Stage.m_Pieces[patch.m_Piece];
		for (int i = 0; i < patch.m_Columns * patch.m_Rows; ++i)
		{
			Spot &spot = spots[patch.m_FirstTexel + i];
			const int x = i % patch.m_Columns, y = i / patch.m_Columns;
			if (m_Stage.HasCornerLight(patch))
			{
				// Each corner has a texel. The last texels of the patch may have no corner
				const size_t corner = std::min(size_t(i), piece.m_Positions.size() - 1);
				spot.m_Place = piece.m_Positions[corner];
				spot.m_Normal = piece.m_Normals[corner].GetNormalized();
			}
			else
			{
				const Vec3 point = patch.GetPoint(getShare(x, patch.m_Columns), getShare(y, patch.m_Rows));
				FindOnPatch(patch, piece, point, spot.m_Place, spot.m_Normal);
				if (spot.m_Normal == Vec3()) { spot.m_Place = point; spot.m_Normal = patch.m_Normal; }
			}
			spot.m_Turn = cFans[y & 3][x & 3];
			spot.m_IsGuest = m_Stage.m_Sheets[piece.m_Sheet].m_Kind == LightStage::Sheet::EKind::Guest;
		}
	}, 16);
	return spots;
}

/// Returns a key made from the rounded position and normal, so that positions on the same corner get the same key
static uint64_t GetKey(const Vec3 &inPlace, const Vec3 &inNormal)
{
	auto round = [](float inValue, float inStep) { return uint64_t(int64_t(std::floor(inValue / inStep + 0.5f))); };
	static constexpr float cApart = 0.005f, cTurned = 0.15f;
	return (round(inPlace.x, cApart) & 0xFFFF) | (round(inPlace.y, cApart) & 0xFFFF) << 16 | (round(inPlace.z, cApart) & 0xFFFF) << 32
		| (round(inNormal.x, cTurned) & 15) << 48 | (round(inNormal.y, cTurned) & 15) << 52 | (round(inNormal.z, cTurned) & 15) << 56;
}

/// Makes the list of spots, the points for which light is computed. Texels share a spot where patches meet
void LightSolver::FindSpots()
{
	const std::vector<Spot> places = PlaceTexels();
	std::vector<const LightStage::Patch *> patches;
	for (const LightStage::Patch &patch : m_Stage.m_Patches)
		if (patch.m_Columns > 0) patches.push_back(&patch);
	// The largest patches come first, so that bevels take over the light of the large faces beside them
	std::stable_sort(patches.begin(), patches.end(), [](const LightStage::Patch *inA, const LightStage::Patch *inB) { return inA->m_Area > inB->m_Area; });
	std::unordered_map<uint64_t, uint32_t> known;
	known.reserve(places.size());
	m_SpotOf.resize(places.size());
	m_Spots.reserve(places.size());
	for (const LightStage::Patch *patch : patches)
	{
		const bool hasCornerLight = m_Stage.HasCornerLight(*patch);
		for (int i = 0; i < patch->m_Columns * patch->m_Rows; ++i)
		{
			Spot spot = places[patch->m_FirstTexel + i];
			uint32_t &number = m_SpotOf[patch->m_FirstTexel + i];
			number = uint32_t(m_Spots.size());
			const int x = i % patch->m_Columns, y = i / patch->m_Columns;
			if (hasCornerLight || x == 0 || y == 0 || x == patch->m_Columns - 1 || y == patch->m_Rows - 1)
			{
				const auto [at, isNew] = known.try_emplace(GetKey(spot.m_Place, spot.m_Normal) | uint64_t(spot.m_IsGuest) << 63, number);
				number = at->second;
				if (!isNew) continue;
			}
			m_Spots.push_back(spot);
			Vec3 &place = m_Spots.back().m_Place;
			place += (hasCornerLight? spot.m_Normal : patch->m_Normal) * cBefore;
			if (hasCornerLight) continue;
			// Spots are moved a little towards the middle of the patch, so that those on its border keep away from the wall beside it
			const Vec3 inwards = patch->GetPoint(0.5f, 0.5f) - spot.m_Place;
			const float length = inwards.GetLength();
			place += inwards * (std::min(0.012f, length * 0.3f) / std::max(length, 1e-6f));
		}
	}
	FindSeams(places);
}

// ---- Spots inside of things, and smoothing

/// Calls inAdd(texel, neighbour, weight) for each texel of a patch with itself and with each of its neighbours
template <class Add> static void ForNeighbours(const LightStage &inStage, const LightStage::Patch &inPatch, const Add &inAdd)
{
	const int columns = inPatch.m_Columns, rows = inPatch.m_Rows;
	if (inStage.HasCornerLight(inPatch))
	{
		const std::vector<uint32_t> &indices = inStage.m_Pieces[inPatch.m_Piece].m_Indices;
		for (uint32_t i = inPatch.m_FirstTexel; i < inPatch.m_FirstTexel + uint32_t(columns * rows); ++i) inAdd(i, i, 4.0f);
		for (uint32_t i = inPatch.m_FirstIndex; i < inPatch.m_FirstIndex + inPatch.m_NumIndices; ++i)
		{
			const uint32_t a = inPatch.m_FirstTexel + indices[i], b = inPatch.m_FirstTexel + indices[GetNextCorner(i)];
			inAdd(a, b, 1.0f);												// An edge that two triangles share comes twice, so its weight adds up to 2
			inAdd(b, a, 1.0f);
		}
		return;
	}
	for (int row = 0; row < rows; ++row)
		for (int column = 0; column < columns; ++column)
			for (int y = std::max(0, row - 1); y <= std::min(rows - 1, row + 1); ++y)
				for (int x = std::max(0, column - 1); x <= std::min(columns - 1, column + 1); ++x)
				{
					const int texel = row * columns + column, neighbour = y * columns + x;
					inAdd(inPatch.m_FirstTexel + texel, inPatch.m_FirstTexel + neighbour, float((x == column? 2 : 1) * (y == row? 2 : 1)));
				}
}

/// Moves the spots of narrow faces that have most of their spots inside of other things, since often only a strip of such a face can be seen.
/// The spots move to another line along the face, away from its ends. inLine is the line's position across the face, 0 to 1. Returns the spots that have moved
std::vector<uint32_t> LightSolver::MoveBuried(float inLine)
{
	// Largest width of a narrow face in metres, and the least distance from its ends as a fraction of its length
	static constexpr float cNarrow = 0.4f, cFromEnd = 0.15f;
	static constexpr float cMost = 0.8f;
	std::vector<uint32_t> moved;
	for (const LightStage::Patch &patch : m_Stage.m_Patches)
	{
		if (patch.m_Columns == 0 || m_Stage.HasCornerLight(patch) || std::min(patch.m_Width, patch.m_Height) > cNarrow) continue;
		const std::span spots(m_SpotOf.data() + patch.m_FirstTexel, size_t(patch.m_Columns * patch.m_Rows));
		const auto numBuried = std::ranges::count_if(spots, [this](uint32_t inSpot) { return m_Spots[inSpot].m_IsBuried; });
		if (float(numBuried) < float(spots.size()) * cMost) continue;
		const bool isUpright = patch.m_Height > patch.m_Width;
		const int count = isUpright? patch.m_Rows : patch.m_Columns;
		for (int i = 0; i < int(spots.size()); ++i)
		{
			const int step = isUpright? i / patch.m_Columns : i % patch.m_Columns;
			const float along = count == 1? 0.5f : std::clamp(float(step) / float(count - 1), cFromEnd, 1 - cFromEnd);
			const Vec3 point = isUpright? patch.GetPoint(inLine, along) : patch.GetPoint(along, inLine);
			Spot &spot = m_Spots[spots[size_t(i)]];
			FindOnPatch(patch, m_Stage.m_Pieces[patch.m_Piece], point, spot.m_Place, spot.m_Normal);
			spot.m_Place += patch.m_Normal * cBefore;
			moved.push_back(spots[size_t(i)]);
		}
	}
	std::ranges::sort(moved);
	moved.erase(std::ranges::unique(moved).begin(), moved.end());			// Removes spots that are listed twice, since patches share some
	return moved;
}

void LightSolver::FillBuried(std::vector<Glow> &ioGlows) const
{
	static constexpr int cFarthest = 12;
	std::vector<const LightStage::Patch *> patches;
	std::vector<uint8_t> isGood(m_Spots.size());
	for (size_t i = 0; i < m_Spots.size(); ++i) isGood[i] = !m_Spots[i].m_IsBuried;
	for (const LightStage::Patch &patch : m_Stage.m_Patches)
		for (uint32_t texel = patch.m_FirstTexel; texel < patch.m_FirstTexel + uint32_t(patch.m_Columns * patch.m_Rows); ++texel)
			if (!isGood[m_SpotOf[texel]]) { patches.push_back(&patch); break; }
	struct Sum { Glow m_Glow; float m_Weight = 0; };
	for (int step = 0; step < cFarthest; ++step)
	{
		std::unordered_map<uint32_t, Sum> sums;
		for (const LightStage::Patch *patch : patches)
			ForNeighbours(m_Stage, *patch, [&](uint32_t inTexel, uint32_t inNeighbour, float inWeight)
			{
				const uint32_t spot = m_SpotOf[inTexel], other = m_SpotOf[inNeighbour];
				if (isGood[spot] || !isGood[other]) return;
				Sum &sum = sums[spot];
				sum.m_Glow.Add(ioGlows[other] * inWeight);
				sum.m_Weight += inWeight;
			});
		if (sums.empty()) return;
		for (const auto &[spot, sum] : sums)
		{
			ioGlows[spot] = sum.m_Glow * (1 / sum.m_Weight);
			isGood[spot] = true;
		}
	}
}

void LightSolver::Smooth(std::vector<Glow> &ioGlows) const
{
	std::vector<Glow> smooth(m_Stage.m_NumTexels);
	std::vector<float> weights(m_Stage.m_NumTexels);
	ForAll(m_Stage.m_Patches.size(), [&](size_t inPatch)
	{
		const LightStage::Patch &patch = m_Stage.m_Patches[inPatch];
		ForNeighbours(m_Stage, patch, [&](uint32_t inTexel, uint32_t inNeighbour, float inWeight)
		{
			const Spot &spot = m_Spots[m_SpotOf[inTexel]], &other = m_Spots[m_SpotOf[inNeighbour]];
			const float weight = inWeight * std::max(0.0f, other.m_Normal.Dot(spot.m_Normal) * 4 - 3);
			smooth[inTexel].Add(ioGlows[m_SpotOf[inNeighbour]] * weight);
			weights[inTexel] += weight;
		});
	}, 64);
	for (size_t texel = 0; texel < smooth.size(); ++texel)
		smooth[texel] = weights[texel] > 0? smooth[texel] * (1 / weights[texel]) : ioGlows[m_SpotOf[texel]];
	std::vector<uint16_t> counts(m_Spots.size());							// A spot that patches share gets the mean of their texels, so that no seam shows
	std::fill(ioGlows.begin(), ioGlows.end(), Glow());
	for (size_t texel = 0; texel < smooth.size(); ++texel)
	{
		ioGlows[m_SpotOf[texel]].Add(smooth[texel]);
		++counts[m_SpotOf[texel]];
	}
	for (size_t i = 0; i < m_Spots.size(); ++i) ioGlows[i] = ioGlows[i] * (1 / float(counts[i]));
}
