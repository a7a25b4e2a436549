#include "engine/picture/LightProbeManipulator.h"
#include "engine/core/World.h"
#include "engine/picture/Room.h"

namespace
{
	struct NumberedProbe
	{
		Ref<Room>		m_Room;
		size_t			m_IndexInRoom;
		Vec3			m_Position;
	};
}
static std::vector<NumberedProbe> sProbes;
static const bool sIsAdded = AddFacility(EMoment::Restart, []() { sProbes.clear(); });

static Vec3 GetGridPosition(const LightProbes &inGrid, int inIndex)
{
	const int x = inIndex % inGrid.m_Counts[0];
	const int y = inIndex / inGrid.m_Counts[0] % inGrid.m_Counts[1];
	const int z = inIndex / inGrid.m_Counts[0] / inGrid.m_Counts[1];
	return inGrid.m_First + Vec3{ float(x) * inGrid.m_Step.x, float(y) * inGrid.m_Step.y, float(z) * inGrid.m_Step.z };
}

/// Returns null for an unknown number, and when the probe's room is gone
static LightProbe *FindProbe(int inIndex)
{
	if (size_t(inIndex) >= sProbes.size()) return nullptr;
	const NumberedProbe &probe = sProbes[size_t(inIndex)];
	if (!probe.m_Room || !probe.m_Room->m_Probes) return nullptr;
	std::vector<LightProbe> &grid = probe.m_Room->m_Probes->m_Probes;
	return probe.m_IndexInRoom < grid.size()? &grid[probe.m_IndexInRoom] : nullptr;
}

void LightProbeManipulator::ReadCurrentLightProbes()
{
	sProbes.clear();
	for (Room *room : Room::GetAll())
	{
		if (!room->m_Probes) continue;
		const LightProbes &grid = *room->m_Probes;
		for (size_t i = 0; i < grid.m_Probes.size(); ++i) sProbes.push_back({ room, i, GetGridPosition(grid, int(i)) });
	}
}

Vec3 LightProbeManipulator::GetProbePosition(int inIndex)
{
	return FindProbe(inIndex) != nullptr? sProbes[size_t(inIndex)].m_Position : Vec3();
}

LightProbe LightProbeManipulator::GetProbeCoefficients(int inIndex)
{
	const LightProbe *const probe = FindProbe(inIndex);
	return probe != nullptr? *probe : LightProbe();
}

void LightProbeManipulator::SetProbeCoefficients(int inIndex, const LightProbe &inCoefficients)
{
	if (LightProbe *const probe = FindProbe(inIndex)) *probe = inCoefficients;
}

std::vector<LightProbeManipulator::LightProbeInfo> LightProbeManipulator::GetLightProbesIn(const Bounds &inBounds)
{
	std::vector<LightProbeInfo> found;
	for (int index = 0; index < int(sProbes.size()); ++index)
	{
		const Vec3 &position = sProbes[size_t(index)].m_Position;
		if (inBounds.Contains(position) && FindProbe(index) != nullptr) found.push_back({ index, position });
	}
	return found;
}

std::vector<LightProbeManipulator::LightProbeInfoCoefficients> LightProbeManipulator::GetLightProbesWithCoefficientsIn(const Bounds &inBounds)
{
	std::vector<LightProbeInfoCoefficients> found;
	for (const LightProbeInfo &probe : GetLightProbesIn(inBounds)) found.push_back({ probe, GetProbeCoefficients(probe.m_Index) });
	return found;
}
