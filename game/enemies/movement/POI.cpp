#include "game/enemies/movement/POI.h"
#include "engine/core/ComponentClass.h"

COMPONENT(POI);

void POI::OnEnabled()
{
	m_IsFree = true;
	PointOfInterestManager::Register(*this);
}

void POI::OnDisabled()
{
	m_IsFree = false;
	PointOfInterestManager::Unregister(*this);
}

bool PointOfInterestManager::Register(POI &inPoi)
{
	if (std::ranges::find(m_POIs, &inPoi, &Ref<POI>::Get) != m_POIs.end()) return false;
	m_POIs.emplace_back(&inPoi);
	return true;
}

void PointOfInterestManager::Unregister(POI &inPoi) { std::erase_if(m_POIs, [&inPoi](const Ref<POI> &inOne) { return !inOne || inOne == &inPoi; }); }

template <class Suits> static POI *FindNearestFree(const Vec3 &inPosition, float inDistance, Suits inSuits)
{
	POI *nearest = nullptr;
	float bound = inDistance * inDistance;
	for (const Ref<POI> &poi : PointOfInterestManager::m_POIs)
	{
		if (!poi || !poi->IsFree() || !inSuits(*poi)) continue;
		const float distance = (poi->GetObject().GetPosition() - inPosition).GetLengthSquared();
		if (distance >= bound) continue;
		nearest = poi.Get();
		bound = distance;
	}
	return nearest;
}

POI *PointOfInterestManager::GetNearestPOI(const Vec3 &inPosition, HumanDefs::HumanState inState, POI::POIType inType, float inDistance)
{
	return FindNearestFree(inPosition, inDistance, [inState, inType](const POI &inPoi)
	{
		return inPoi.m_POIType == inType && std::ranges::count(inPoi.m_AnimationsToPlay, inState, &POI::AnimInfoHolder::m_Accepting) > 0;
	});
}

POI *PointOfInterestManager::GetNearestPoi(const Vec3 &inPosition) { return FindNearestFree(inPosition, INFINITY, [](const POI &) { return true; }); }
