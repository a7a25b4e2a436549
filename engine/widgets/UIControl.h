#pragma once
#include "engine/widgets/UIElement.h"

/// Base of what answers fingers, keys and pads by itself. A touched object's controls get these calls first, then the messages
/// "OnPress" (bool), "OnDrag" (Vec2 in pixels) and "OnClick" go to all of its components
class UIControl : public UIElement
{
public:
	/// The object that was pressed also gets the release, wherever the finger is by then
	virtual void		OnPressed(bool)										{ }
	virtual void		OnClicked()											{ }
	virtual bool		LetsClicksPass() const								{ return true; }	///< If false, nobody on the object gets the click

	// ---- Drags go to the nearest control that takes them, from the touched object upwards. A drag is no click any more. Positions are in world space
	virtual bool		TakesDrags() const									{ return false; }
	/// How far a finger moves before it drags, as a part of the screen's height
	virtual float		GetSlack() const									{ return cSlack; }
	virtual void		OnHeld(SceneObject &, bool, const Vec3 &)			{ }		///< A finger was put on an object, or lifted
	virtual void		OnDragged(const Vec3 &, const Vec3 &)				{ }		///< Gets the finger's position, and the one before
	virtual void		OnDragEnded()										{ }

	// ---- While it has the focus of keys and pads
	virtual bool		TakesFocus() const									{ return false; }
	/// True when it uses a push in this direction itself. Otherwise the focus moves on
	virtual bool		TakesPushes(const Vec2 &) const						{ return false; }
	virtual void		OnPushed(const Vec2 &)								{ }

	/// Gets the wheel when the mouse is over it, or over something below it that doesn't use the wheel. Returns whether it has used it
	virtual bool		TurnWheel(float)									{ return false; }

	static constexpr float cSlack = 0.016f;

protected:
	void				OnCreated() override;								///< Adds a UICollider if there is none
};
