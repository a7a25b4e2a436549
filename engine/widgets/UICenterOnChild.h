#pragma once
#include "engine/core/Event.h"
#include "engine/widgets/UIElement.h"

/// Moves the panel above it so that the child nearest to the panel's middle lies exactly there: when this component is enabled, and when a drag ends.
/// If the panel's m_StaysWithinBounds is off, the wheel moves it to the next child
class UICenterOnChild : public UIElement
{
public:
	FIELD(float, m_Strength, 8);

	Event<void ()>		OnFinished;											///< Raised when the panel has come to rest

	SceneObject *		GetCentered() const									{ return m_Centered.Get(); }	///< Null while no child is centred
	void				Recenter();
	void				CenterOn(SceneObject &inChild);

private:
	void				OnEnabled() override;
	void				OnDragFinished();
	void				Step(int inItems);

	Ref<SceneObject>	m_Centered;
};
