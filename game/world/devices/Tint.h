#pragma once
#include "engine/picture/Renderer.h"
#include "engine/tween/Tween.h"

// The colour of one renderer, in all its parts. It gets materials of its own, so that others of its kind stay as they are

void	SetTint(Renderer &ioRenderer, const Color &inColor);
Tween	TintTo(Renderer &ioRenderer, const Color &inColor, float inSeconds, const TweenOptions &inOptions);
