#pragma once
#include "engine/core/SceneObject.h"

/// The interface as a whole
namespace UI
{
	inline constexpr const char *cPathToPanels = "Root/Camera/Anchor";		///< Where panels hang, below the object that holds an interface

	SceneObject *		GetSelected();										///< What was pressed last: set before anybody hears of the press or the click
	SceneObject *		GetFocused();										///< What keys and pads would press; none while fingers or the mouse are in use
	void				SetFocused(SceneObject *inObject);
	void				SuggestFocus(SceneObject *inObject);				///< The likeliest button: it gets the focus as soon as it can be reached and keys or a pad are in use

	/// Where a finger could press the widget of this name now; false when it can't be reached
	bool				GetScreenCenter(std::string_view inName, Vec2 &outPixels);
	bool				Click(SceneObject &ioObject);						///< As a finger would; false when it can't be reached

	Bounds				GetBounds(const SceneObject &inRoot, const SceneObject &inContent, bool inInactiveToo = true);	///< Around all widgets on and below the content, in the root's space
	void				MakePixelPerfect(SceneObject &ioObject);			///< All widgets on and below it: places and sprites' sizes become whole pixels
}
