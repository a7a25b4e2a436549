#pragma once
#include "engine/core/SceneObject.h"

/// The interface as a whole
namespace UI
{
	SceneObject *		GetSelected();							///< The object that was pressed last. It is set before anybody hears of the press or the click
	SceneObject *		GetFocused();								///< The object that keys and pads would press; null while fingers or the mouse are in use
	void				SetFocused(SceneObject *inObject);
	/// Suggests the likeliest button for the focus. It gets it as soon as it can be reached and keys or a pad are in use
	void				SuggestFocus(SceneObject *inObject);

	/// Gives the place where a finger could press the widget of this name now. False when it can't be reached
	bool				GetScreenCenter(std::string_view inName, Vec2 &outPixels);
	bool				Click(SceneObject &ioObject);						///< Clicks it as a finger would. False when it can't be reached

	/// Where a widget or a collider is in the interface
	template <class Element> Bounds GetPlace(const Element &inElement)		{ return inElement.GetBounds().GetMoved(inElement.GetObject().GetPose()); }
	/// Around all widgets on and below the content, in the root's space
	Bounds				GetBounds(const SceneObject &inRoot, const SceneObject &inContent, bool inInactiveToo = true);
	/// Rounds the positions and the sprites' sizes to whole pixels, for all widgets on the object and below
	void				MakePixelPerfect(SceneObject &ioObject);
}
