#pragma once
#include "game/script_layer/nodes/EffectNodes.h"
#include "game/script_layer/nodes/FlowAct_HandleUseButton.h"
#include "game/script_layer/runtime/FlowGraph.h"

/// A button that the player can use while he stands in a zone and faces it. Its own object flashes at each press
class UseSwitch : public FlowGraph
{
public:
	FIELD(Object, TriggerArea);
	FIELD(Object, Button);													///< The object that he must face
	FIELD(std::string, Verb, "USE");										///< On the HUD's prompt

	void				Press();
	/// The one that he can press from where he stands, if there is any
	static const UseSwitch *GetInReach();

protected:
	void				Wire() override;
	void				OnDisabled() override;
	virtual void		OnPressed() = 0;

	FlowAct_HandleUseButton m_UseButton{ *this, [this]() { Press(); } };
	Object				Player;												///< The player, while he is in the zone

private:
	void				SetPlayer(const Object &inPlayer);

	FlowAct_FlashShader	m_Flash{ *this };
};
