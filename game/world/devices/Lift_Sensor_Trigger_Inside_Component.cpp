#include "game/world/devices/Lift_Platform_Component.h"
#include "game/script_layer/nodes/Flow_TriggersCustom.h"

/// Sits on a lift's cabin. When somebody gets in, it tells the cabin that the farther station is the next one. The cabin leaves only when it
/// is called. If it is called to another station while it moves, it goes there after its arrival
class Lift_Sensor_Trigger_Inside_Component final : public FlowGraph
{
public:
	FIELD(Object, Station1);
	FIELD(Object, Station2);
	FIELD(Object, TriggerArea);

private:
	void				Wire() override;
};
COMPONENT(Lift_Sensor_Trigger_Inside_Component);

void Lift_Sensor_Trigger_Inside_Component::Wire()
{
	Require(Station1);
	Require(Station2);
	On(TriggerArea, GraphStart, [this]() { FlowAct_ToggleRenderer::Hide(TriggerArea); });
	On(TriggerArea, &Flow_TriggersCustom::OnEnterTrigger, [this]()
	{
		SceneObject *const station = Lift_Platform_Component::GetFartherStation(GetObject(), Station1, Station2);
		FlowAct_SendCustomEventObjectToTarget::SendCustomEvent("LiftTargetEvent", station, &GetObject(), GetObject());
	});
}
