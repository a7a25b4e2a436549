#include "engine/light/LightSolver.h"
#include "engine/core/Parallel.h"

/// Places a grid of probes that fills the room
static void PlaceProbes(const Bounds &inBounds, RoomLight &ioRoom)
{
	static constexpr float cStep = 1.5f, cFromWalls = 0.25f;
	for (int axis = 0; axis < 3; ++axis)
	{
		const float from = inBounds.m_Min[axis] + cFromWalls, length = std::max(0.1f, inBounds.m_Max[axis] - cFromWalls - from);
		const int count = std::clamp(int(std::ceil(length / cStep)) + 1, 2, 64);
		ioRoom.m_ProbeCounts[axis] = count;
		ioRoom.m_FirstProbe[axis] = from;
		ioRoom.m_ProbeStep[axis] = length / float(count - 1);
	}
}

/// Adds light from one direction to a probe. If light comes evenly from all sides, the slopes cancel out
static void Add(LightProbe &ioProbe, const Vec3 &inLight, const Vec3 &inFrom)
{
	ioProbe.m_All += inLight;
	for (int i = 0; i < 3; ++i) ioProbe.m_Slopes[i] += inFrom * (2 * inLight[i]);
}

/// If all light comes from one side, surfaces on the far side would get negative light, and so odd colours.
/// This gives the far side a little light, and keeps the near side as bright as it was
static void Soften(LightProbe &ioProbe)
{
	static constexpr float cSteepest = 0.9f;
	for (int i = 0; i < 3; ++i)
	{
		float &all = ioProbe.m_All[i];
		const float slope = ioProbe.m_Slopes[i].GetLength();
		if (slope <= all * cSteepest) continue;
		all = (all + slope) / (1 + cSteepest);
		ioProbe.m_Slopes[i] *= all * cSteepest / slope;
	}
}

/// Near a lamp, the air is far brighter than any wall, so a thing there would glow in the lamp's colour while the room around it doesn't.
/// This limits each colour of the probe to a little more than the surfaces near it get
static void KeepToRoom(LightProbe &ioProbe, const Vec3 &inOnSurfaces)
{
	static constexpr float cMost = 1.25f;
	for (int i = 0; i < 3; ++i)
	{
		const float share = std::min(1.0f, cMost * inOnSurfaces[i] / std::max(ioProbe.m_All[i], 1e-6f));
		ioProbe.m_All[i] *= share;
		ioProbe.m_Slopes[i] *= share;
	}
}

bool LightSolver::MakeProbe(const Vec3 &inAt, std::vector<LightProbe> &outProbes) const
{
	static constexpr int cRaysOfProbe = 128, cPoints = 6;
	int numBehind = 0;
	std::vector<Vec3> onSurfaces(m_Groups.size());
	float numNear = 0;														// Number of surfaces that were hit; near ones count more
	for (int i = 0; i < cRaysOfProbe; ++i)
	{
		const Vec3 direction = GetOnBall(i, cRaysOfProbe);
		const TriangleTree::Hit hit = m_Stage.Cast(inAt, direction);
		const LightStage::Patch *const patch = hit? m_Stage.GetPatch(hit) : nullptr;
		if (patch == nullptr) continue;
		if (m_Stage.IsFromBehind(hit, direction)) { ++numBehind; continue; }
		if (const uint32_t texel = m_Stage.GetTexel(hit, inAt + direction * hit.m_Distance); texel != LightStage::cNone)
		{
			const float near = 1 / (1 + hit.m_Distance * hit.m_Distance);
			const uint32_t spot = m_SpotOf[texel];
			numNear += near;
			for (size_t group = 0; group < m_Groups.size(); ++group)
			{
				const Group &light = m_Groups[group];
				Add(outProbes[group], light.m_Out[texel] / cRaysOfProbe, direction);
				onSurfaces[group] += (light.m_Direct[spot].m_Light + light.m_Bounced[spot].m_Light) * near;
			}
		}
	}
	for (const Emitter &emitter : m_Emitters)
		for (int i = 0; i < cPoints; ++i)
		{
			const LightStage::Patch &patch = *emitter.m_Patch;
			const float along = (float(i) + 0.5f) / cPoints;
			const Vec3 point = patch.m_Width > patch.m_Height? patch.GetPoint(along, 0.5f) : patch.GetPoint(0.5f, along);
			const Vec3 way = point - inAt;
			const Vec3 from = way.GetNormalized();
			const Vec3 light = patch.m_Emission * (emitter.GetSlant(from) * patch.m_Area
				/ (4 * cPi * cPoints * std::max(way.GetLengthSquared(), patch.m_Area * 0.25f)));
			if (GetBrightness(light) > 1e-5f && !m_Stage.IsBlocked(inAt, point - from * 0.004f)) Add(outProbes[emitter.m_Group], light, from);
		}
	for (const LightStage::BakedLamp &lamp : m_Stage.m_Lamps)
	{
		// Metres. For moving things, each lamp counts as a ball of this radius, so that they get dark gradually when they enter a shadow
		static constexpr float cSoft = 0.25f;
		const Vec3 light = lamp.GetLight(inAt), at = lamp.GetPlace(inAt);
		if (GetBrightness(light) < 1e-4f) continue;
		int seen = 0;
		for (int i = 0; i < cPoints; ++i) seen += !m_Stage.IsBlocked(inAt, at + GetOnBall(i, cPoints) * cSoft);
		Add(outProbes[lamp.m_Group], light * (0.25f * float(seen) / cPoints), (at - inAt).GetNormalized());
	}
	if (numNear > 0)
		for (size_t group = 0; group < m_Groups.size(); ++group) KeepToRoom(outProbes[group], onSurfaces[group] / numNear);
	outProbes[0].m_All += m_Stage.m_Ambient;
	for (LightProbe &probe : outProbes) Soften(probe);
	return numBehind < cRaysOfProbe / 4;
}

/// Gives probes inside of walls and furniture the light of the probes beside them. Returns false when it has filled none
static bool FillProbes(RoomLight &ioRoom, std::vector<uint8_t> &ioIsGood)
{
	const std::vector<uint8_t> wasGood = ioIsGood;
	const int *const counts = ioRoom.m_ProbeCounts;
	const size_t steps[3] = { 1, size_t(counts[0]), size_t(counts[0]) * counts[1] };
	bool hasFilled = false;
	for (size_t i = 0; i < wasGood.size(); ++i)
	{
		if (wasGood[i]) continue;
		std::vector<size_t> others;
		for (int axis = 0; axis < 3; ++axis)
		{
			const int at = int(i / steps[axis]) % counts[axis];
			if (at > 0 && wasGood[i - steps[axis]]) others.push_back(i - steps[axis]);
			if (at + 1 < counts[axis] && wasGood[i + steps[axis]]) others.push_back(i + steps[axis]);
		}
		if (others.empty()) continue;
		for (RoomLight::Group &group : ioRoom.m_Groups)
		{
			LightProbe sum;
			for (size_t other : others) sum = sum + group.m_Probes[other] * (1 / float(others.size()));
			group.m_Probes[i] = sum;
		}
		ioIsGood[i] = hasFilled = true;
	}
	return hasFilled;
}

void LightSolver::MakeProbes(int inSheet, RoomLight &ioRoom) const
{
	const Room &room = *m_Stage.m_Sheets[inSheet].m_Room;
	PlaceProbes(room.GetBounds(), ioRoom);
	const int *const counts = ioRoom.m_ProbeCounts;
	const size_t count = size_t(counts[0]) * counts[1] * counts[2];
	for (RoomLight::Group &group : ioRoom.m_Groups) group.m_Probes.resize(count);
	std::vector<uint8_t> isGood(count);
	ForAll(count, [&](size_t inProbe)
	{
		const int column = int(inProbe) % counts[0];
		const int row = int(inProbe) / counts[0] % counts[1];
		const int layer = int(inProbe) / counts[0] / counts[1];
		std::vector<LightProbe> probes(m_Groups.size());
		const Vec3 at = ioRoom.m_FirstProbe + ioRoom.m_ProbeStep * Vec3{ float(column), float(row), float(layer) };
		isGood[inProbe] = room.Contains(at) && MakeProbe(at, probes);
		for (size_t group = 0; group < probes.size(); ++group) ioRoom.m_Groups[group].m_Probes[inProbe] = probes[group];
	});
	while (FillProbes(ioRoom, isGood)) { }
}
