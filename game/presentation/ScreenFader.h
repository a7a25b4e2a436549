#pragma once
#include "engine/core/SceneObject.h"

/// Covers the screen with a colour, in real time. It is made when first needed and ends with its scene: the next one begins black
class ScreenFader : public Component
{
public:
	static void			FadeIn(float inTime);								///< To the clear picture. 0 seconds: at once
	static void			FadeToBlack(float inTime)							{ FadeOutToColor({ 0, 0, 0, 1 }, inTime); }
	static void			FadeToWhite(float inTime)							{ FadeOutToColor({ 1, 1, 1, 1 }, inTime); }
	static void			FadeOutToColor(const Color &inColor, float inTime);
	static Color		GetActualColor();
	static Color		GetTargetColor();
};
