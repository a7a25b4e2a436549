#include "game/player/controls/TouchPanel.h"
#include "engine/core/Clock.h"
#include "engine/widgets/UIPanel.h"

COMPONENT(TouchPanel);

static constexpr float cFadeTime = 0.25f;

void TouchPanel::OnEnabled() { GetObject().Need<UIPanel>().m_Alpha = GetAlpha(); }

void TouchPanel::OnFrame()
{
	float &alpha = GetObject().Need<UIPanel>().m_Alpha;
	alpha = MoveTowards(alpha, GetAlpha(), float(Clock::SteadyDelta()) / cFadeTime);
}
