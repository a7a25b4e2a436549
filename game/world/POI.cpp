#include "game/world/POI.h"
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

POI *PointOfInterestManager::GetNearestPOI(const Vec3 &inPosition, HumanDefs::HumanState inState, POI::POIType inType, float inDistance)
{
	POI *nearest = nullptr;
	float bound = inDistance * inDistance;
	for (const Ref<POI> &poi : m_POIs)
		if (poi && poi->IsFree() && poi->m_POIType == inType && std::ranges::find(poi->m_AnimationsToPlay, inState, &POI::AnimInfoHolder::m_Accepting) != poi->m_AnimationsToPlay.end())
			if (const float distance = (poi->GetObject().GetPosition() - inPosition).GetLengthSquared(); distance < bound)
			{
				nearest = poi.Get();
				bound = distance;
			}
	return nearest;
}
