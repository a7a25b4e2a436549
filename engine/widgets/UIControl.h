#pragma once
#include "engine/widgets/UIElement.h"

/// Base of what answers fingers, keys and pads by itself. A touched object's controls get these calls first, then the messages
/// "OnPress" (bool), "OnDrag" (Vec2 in pixels) and "OnClick" go to all of its components
class UIControl : public UIElement
{
public:
	virtual void		OnPressed(bool)										{ }		///< The release comes to whom the press came to, wherever the finger is by then
	virtual void		OnClicked()											{ }
	virtual bool		LetsClicksPass() const								{ return true; }	///< False: nobody on the object hears of them

	// ---- Drags go to the nearest control, from the touched object upwards, that takes them. They end the chance of a click. Places are in the world
	virtual bool		TakesDrags() const									{ return false; }
	virtual float		GetSlack() const									{ return cSlack; }	///< How far a finger moves before that is a drag, in heights of the screen
	virtual void		OnHeld(SceneObject &, bool, const Vec3 &)			{ }		///< A finger was put on an object, or lifted
	virtual void		OnDragged(const Vec3 &, const Vec3 &)				{ }		///< Where the finger is, and where it was
	virtual void		OnDragEnded()										{ }

	// ---- While it has the focus of keys and pads
	virtual bool		TakesFocus() const									{ return false; }
	virtual bool		TakesPushes(const Vec2 &) const						{ return false; }	///< Towards that side. Else the focus moves on
	virtual void		OnPushed(const Vec2 &)								{ }

	virtual bool		TurnWheel(float)									{ return false; }	///< Over it, or over something below it that has no use for that

	static constexpr float cSlack = 0.016f;

protected:
	void				OnCreated() override;								///< Sees to it that its object can be touched
};
