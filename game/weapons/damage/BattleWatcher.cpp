#include "game/core/CustomEvent.h"
#include "game/core/components/OneShotBehaviour.h"
#include "game/weapons/damage/BattleManager.h"

/// DoOneShot disables the doors and devices in m_DisableObjects until a battle ends
class BattleWatcher : public OneShotBehaviour
{
public:
	void			DoOneShot() override;

private:
	FIELD(std::vector<Ref<SceneObject>>, m_DisableObjects);

	void			OnCreated() override		{ SetEnabled(false); }
	void			OnEnabled() override		{ BattleManager::OnBattleEnd.Add(this, &BattleWatcher::OnBattleEnd, ELasts::WhileEnabled); }
	void			OnBattleEnd();
	void			Send(const char *inEvent)	{ FlowAct_SendCustomEventToTarget::SendCustomEvent(inEvent, m_DisableObjects, &GetObject(), true); }
};
COMPONENT(BattleWatcher, .m_Operations = { OPERATION(BattleWatcher, DoOneShot) });

void BattleWatcher::DoOneShot()
{
	SetEnabled(true);
	Send("MESSAGE_DISABLE");
}

void BattleWatcher::OnBattleEnd()
{
	SetEnabled(false);
	Send("MESSAGE_ENABLE");
}
