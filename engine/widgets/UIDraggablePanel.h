#pragma once
#include "engine/core/Event.h"
#include "engine/widgets/UIControl.h"

class UIPanel;

/// Lets fingers, the wheel and scroll bars move a clipped panel. Panel and clip rectangle move against each other, so that the
/// rectangle stays where it is on the screen, also when code moves the panel alone
class UIDraggablePanel : public UIControl
{
public:
	FIELD(Vec2, m_Ways, 1, 0);												///< Which ways it can be dragged: 1 0 sideways, 0 1 up and down
	FIELD(bool, m_StaysWithinBounds, true);									///< Springs back after a drag. Off for lists that settle by themselves
	FIELD(float, m_Momentum, 0.35f);										///< Seconds of further way after a drag

	Event<void ()>		OnDragFinished;										///< Once per drag, when the finger is lifted

	UIPanel &			GetPanel() const;
	void				MoveBy(const Vec2 &inBy);
	void				RestrictWithinBounds(bool inAtOnce);				///< Content smaller than the rectangle rests at its start
	void				RestrictWithinBoundsAtOnce()						{ RestrictWithinBounds(true); }
	void				ResetPosition();									///< Back to the start of the content
	float				GetScroll() const;									///< 0 start to 1 end, the way it can be dragged
	void				SetScroll(float inPart);
};
