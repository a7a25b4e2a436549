#include "game/script_layer/MissionGraph.h"

/// Lets an objective's marker give way to the next one when a door is unlocked: content/Levels/LockMarker.xml
class LockMarkerGraph final : public MissionGraph
{
	FIELD(Object, Door);
	FIELD(Ref<OneShotBehaviour>, Helper);

	void Wire() override { On(Door, MESSAGE_ENABLE, Once(DoOneShot(Helper))); }
};
COMPONENT(LockMarkerGraph);
