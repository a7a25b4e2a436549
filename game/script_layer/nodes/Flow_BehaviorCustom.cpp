#include "game/script_layer/nodes/Flow_BehaviorCustom.h"

COMPONENT(Flow_BehaviorCustom, .m_Operations = { { "CustomEvent", &CallByName<&Flow_BehaviorCustom::Receive> }, OPERATION(Flow_BehaviorCustom, Send) });

void TriggerBudget::Set(int inTimes)
{
	m_TimesLeft = inTimes;
	if (inTimes == 0) m_IsUnlimited = true;
}

bool TriggerBudget::Spend()
{
	if (m_IsUnlimited) return true;
	if (m_TimesLeft == 0) return false;
	--m_TimesLeft;
	return true;
}

Flow_BehaviorCustom::MessageEvent Flow_BehaviorCustom::*Flow_BehaviorCustom::GetEvent(EMessage inMessage)
{
	using Self = Flow_BehaviorCustom;
	static constexpr MessageEvent Self::*cEvents[] = { &Self::OnMessageOn, &Self::OnMessageOff, &Self::OnMessageToggle, &Self::OnMessageOneShot,
		&Self::OnMessageTriggerEnter, &Self::OnMessageTriggerLeave, &Self::OnMessageEnable, &Self::OnMessageDisable };
	return cEvents[int(inMessage)];
}

void Flow_BehaviorCustom::Receive(const CustomEvent &inEvent)
{
	EMessage message;
	if (m_Budget.Spend() && FromName(inEvent.m_Name, message)) (this->*GetEvent(message)).Raise({ inEvent.m_Sender });
}

void Flow_BehaviorCustom::Send(const std::string &inName)
{
	FlowAct_SendCustomEventToTarget::SendCustomEvent(inName, FlowAct_SendCustomEventToTarget::EGroup::Children, GetObject());
}
