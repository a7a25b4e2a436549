#include "engine/core/World.h"
#include "game/enemies/spawning/Respawner.h"
#include "game/progression/modes/BioHazardManager.h"
#include "game/progression/modes/BioHazardSelector.h"

/// A place where an arena offers ammunition
class AmmoSpot : public Component { };

/// Gives all respawn points and AmmoSpots of the level to the game mode on the same object, so that a scene needn't list what its plan has placed
class ArenaWiring : public Component
{
	FIELD(Res<Template>, m_StartingSupplies);								///< Placed at every AmmoSpot at the start

	void				OnFirstRun() override;
};

COMPONENT(AmmoSpot);
COMPONENT(ArenaWiring);

void ArenaWiring::OnFirstRun()
{
	const std::vector<EmitterRespawnerBase *> points = World::FindAll<EmitterRespawnerBase>(EInactive::Include);
	if (Respawner *const respawner = GetObject().Get<Respawner>()) respawner->m_Emitters.assign(points.begin(), points.end());
	if (BioHazardSelector *const selector = GetObject().Get<BioHazardSelector>()) selector->m_Emitters.assign(points.begin(), points.end());

	BioHazardManager *const manager = GetObject().Get<BioHazardManager>();
	for (const AmmoSpot *spot : World::FindAll<AmmoSpot>())
	{
		SceneObject &place = spot->GetObject();
		if (manager != nullptr) manager->m_RefillAmmoBoxes.emplace_back(&place);
		if (m_StartingSupplies) World::Copy(*m_StartingSupplies, place.GetPosition(), place.GetRotation());
	}
}
