#pragma once
#include "engine/core/SceneObject.h"

/// What designers wire things with: a message "CustomEvent" with this record. Names are "MESSAGE_ON", "MESSAGE_OFF", "MESSAGE_TOGGLE",
/// "MESSAGE_ONESHOT", "MESSAGE_TRIGGER_ENTER", "MESSAGE_TRIGGER_LEAVE", "MESSAGE_ENABLE", "MESSAGE_DISABLE", or whatever both sides know
struct CustomEvent
{
	std::string			m_Name;
	Ref<SceneObject>	m_Value, m_Sender;
};

class FlowAct_SendCustomEventToTarget
{
public:
	static void			SendCustomEvent(std::string_view inEventName, const std::vector<Ref<SceneObject>> &inTarget, SceneObject *inEventSender, bool inToChildren);
};
