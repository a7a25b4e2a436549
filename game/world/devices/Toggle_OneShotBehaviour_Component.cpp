#include "game/script_layer/nodes/ObjectNodes.h"
#include "game/script_layer/runtime/FlowGraph.h"

/// Fires one-shot components when its object gets "MESSAGE_ON", "MESSAGE_TOGGLE" or "MESSAGE_TRIGGER_ENTER"
class Toggle_OneShotBehaviour_Component final : public FlowGraph
{
public:
	FIELD(std::vector<Ref<OneShotBehaviour>>, Targets);

private:
	void				Wire() override;
};
COMPONENT(Toggle_OneShotBehaviour_Component);

void Toggle_OneShotBehaviour_Component::Wire()
{
	Listen(Owner, &Flow_CustomEvents::OnCustomEvent, [this](const CustomEvent &inEvent)
	{
		if (inEvent.Is(MESSAGE_ON) || inEvent.Is(MESSAGE_TOGGLE) || inEvent.Is(MESSAGE_TRIGGER_ENTER)) FlowAct_DoOneShot::DoOneShot(Targets);
	});
}
