#pragma once
#include "engine/core/SceneObject.h"

ENUM(MenuPlace, MENU_LEFT = -1, MENU_CENTER = 0, MENU_RIGHT = 1)

/// Slides panels sideways, in real time. A panel hears "OnMenuTweenPositionEnded" when it has arrived; it is in view exactly when its local x is 0
class MenuEffects
{
public:
	static constexpr float cSlideSeconds = 0.4f;

	static void			MoveMenuOnScreen(SceneObject &inGO, MenuPlace inMenuPlace, float inMoveTime = cSlideSeconds);	///< One screen width, no PrepareMenu
	static void			SlideTo(SceneObject &ioPanel, float inX, float inSeconds);
	static void			PutAt(SceneObject &ioPanel, float inX);				///< At once, in place of a running slide. Sends no message
	static bool			IsLeaving(const SceneObject &inPanel);				///< On its way out of view: its buttons no longer count
};
