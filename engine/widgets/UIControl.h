#pragma once
#include "engine/widgets/UIElement.h"

/// Base of what answers fingers, keys and pads by itself. The object that was touched gets these calls first, then the messages
/// "OnPress" (bool), "OnDrag" (Vec2) and "OnClick", which go to all of its components
class UIControl : public UIElement
{
public:
	virtual void		OnPressed(bool)										{ }		///< The release comes to whom the press came to, wherever the finger is by then
	virtual void		OnClicked()											{ }
	virtual bool		LetsClicksPass() const								{ return true; }	///< False: the object gets none

	// ---- Drags go to the nearest control, from the touched object upwards, that takes them. They end the chance of a click
	virtual bool		TakesDrags() const									{ return false; }
	virtual void		OnDragBegan(const Vec2 &)							{ }		///< All places are in the interface's space
	virtual void		OnDragged(const Vec2 &, const Vec2 &)				{ }		///< Where the finger is, and by how much it has moved
	virtual void		OnDragEnded()										{ }

	// ---- While it has the focus of keys and pads
	virtual bool		TakesFocus() const									{ return false; }
	virtual bool		OnPushed(const Vec2 &)								{ return false; }	///< Towards a side. True when that meant something to it, else the focus moves on

protected:
	void				OnCreated() override;								///< Sees to it that its object can be touched
};
