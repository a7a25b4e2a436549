#pragma once
#include "engine/core/Event.h"
#include "engine/widgets/UIElement.h"

/// Pulls its object to a local position in real time, fast at first, and ends exactly there. Then the spring disables itself
class UISpring : public UIElement
{
public:
	FIELD(Vec3, m_Target);
	FIELD(float, m_Strength, 10);											///< After 1 / strength seconds, about a third of the distance is left

	Event<void ()>		OnFinished;

	static UISpring &	Begin(SceneObject &ioObject, const Vec3 &inTarget, float inStrength);	///< Replaces a spring that still pulls

private:
	void				OnFrame() override;
};
