#pragma once
#include "engine/core/Event.h"
#include "engine/widgets/UIElement.h"

/// When a drag of the panel around it ends, and when it is enabled, the child nearest to the middle moves there. The wheel brings the next one
class UICenterOnChild : public UIElement
{
public:
	FIELD(float, m_Strength, 8);

	Event<void ()>		OnFinished;											///< Raised when the panel has come to rest

	SceneObject *		GetCentered() const									{ return m_Centered.Get(); }	///< Null before the first child was centred
	void				Recenter();
	void				CenterOn(SceneObject &inChild);

private:
	void				OnEnabled() override;
	void				OnDragFinished();
	void				Step(int inItems);

	Ref<SceneObject>	m_Centered;
};
