#pragma once
#include "engine/core/Task.h"
#include "game/script_layer/runtime/FlowNode.h"

/// Shows the HUD's use button while the player is inside a zone and faces a target. A press also counts while the target is disabled
class FlowAct_HandleUseButton final : public FlowNode
{
public:
						FlowAct_HandleUseButton(FlowGraph &ioGraph, Flow inButtonPressed);

	void				Inside(SceneObject &inPlayer, SceneObject &inTarget);
	void				Outside();
	void				UpdateState(bool inTargetEnabled);					///< The button is red for a disabled target
	bool				IsOffered() const									{ return m_IsInValidRangeAndAngle; }

	/// Returns the cosine of the angle between the player's direction and the direction to the target, seen from above
	static float		GetFacing(const SceneObject &inPlayer, const SceneObject &inTarget);

	std::string			m_Verb = "USE";										///< Shown on the HUD's prompt
	std::function<bool ()> m_IsBusy = []() { return false; };				///< While this function returns true, the use button isn't shown

private:
	static Task			Poll(Ref<FlowAct_HandleUseButton> inNode, Ref<SceneObject> inPlayer, Ref<SceneObject> inTarget);
	void				Subscribe();
	void				Offer(bool inIsOffered);

	Flow				m_ButtonPressed;
	bool				m_TargetEnabled = true;
	bool				m_IsInValidRangeAndAngle = false;
	bool				m_IsSubscribed = false;
	TaskID				m_TaskID;
};
