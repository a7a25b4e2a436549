#pragma once
#include "engine/core/Event.h"
#include "engine/widgets/UIElement.h"

/// Pulls its object to a local position in real time, fast at first, and ends exactly there. A draggable panel's clip rectangle stays in place
class UISpring : public UIElement
{
public:
	FIELD(Vec3, m_Target);
	FIELD(float, m_Strength, 10);											///< The way left shrinks to a third in this part of a second

	Event<void ()>		OnFinished;

	static UISpring &	Begin(SceneObject &ioObject, const Vec3 &inTarget, float inStrength);	///< In place of one that still pulls
};
