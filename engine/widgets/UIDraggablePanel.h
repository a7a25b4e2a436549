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
	FIELD(float, m_Momentum, 0.25f);										///< Seconds that a drag's speed lasts when the finger is lifted

	Event<void ()>		OnDragFinished;										///< Once per drag, when the finger is lifted

	UIPanel &			GetPanel() const;
	void				MoveBy(const Vec2 &inBy);							///< In its parent's units
	void				RestrictWithinBounds(bool inAtOnce);				///< Content smaller than the rectangle rests at its start: left and top
	void				RestrictWithinBoundsAtOnce()						{ RestrictWithinBounds(true); }
	void				ResetPosition()										{ SetScroll(0); }	///< Back to the start of the content
	void				Stop();												///< Neither momentum nor a spring moves it any longer

	// ---- For scroll bars and the focus
	float				GetScroll() const;									///< 0 start to 1 end, the way it can be dragged
	void				SetScroll(float inPart);
	float				GetShownPart() const;								///< Of its content's length
	bool				IsShown(const SceneObject &inItem) const;			///< With its middle
	void				Show(const SceneObject &inItem);					///< Springs there if it has to

protected:
	void				OnCreated() override;
	bool				TakesDrags() const override							{ return true; }
	void				OnHeld(SceneObject &inObject, bool inIsDown, const Vec3 &inPlace) override;
	void				OnDragged(const Vec3 &inPlace, const Vec3 &inBefore) override;
	void				OnDragEnded() override;
	bool				TurnWheel(float inTurned) override;
	void				OnLate() override;

private:
	struct View { Bounds m_Clip, m_Content; };								///< In its own space

	Bounds				GetClip() const;
	View				GetView() const;
	Vec2				GetWayBack(const View &inView) const;				///< Into the bounds; in its own space
	Vec2				ToParent(const Vec2 &inWay) const;
	void				FollowPanel();

	Vec3				m_SeenPlace;
	Vec2				m_SeenClip;
	bool				m_HasSeen = false, m_IsHeld = false;
	Vec2				m_Speed;											///< Units per real second
};
