#include "game/script_layer/MissionGraph.h"

/// Lets an objective's marker give way to the next one when its device has been used: content/Levels/DeviceMarker.xml
class DeviceMarkerGraph final : public MissionGraph
{
	FIELD(Ref<OneShotBehaviour>, Helper);

	void Wire() override { On({ MESSAGE_ONESHOT, MESSAGE_ON }, Once(DoOneShot(Helper))); }
};
COMPONENT(DeviceMarkerGraph);
