#include "game/script_layer/MissionGraph.h"

/// Replaces an objective's marker by the next one when the marked device has been used, or the marked door unlocked: content/Levels/DeviceMarker.xml
class DeviceMarkerGraph final : public MissionGraph
{
	FIELD(Object, Door);
	FIELD(Ref<OneShotBehaviour>, Helper);

	void Wire() override
	{
		const FlowStep giveWay = Once(DoOneShot(Helper));
		if (Door) On(Door, MESSAGE_ENABLE, giveWay);
		else On({ MESSAGE_ONESHOT, MESSAGE_ON }, giveWay);
	}
};
COMPONENT(DeviceMarkerGraph);
