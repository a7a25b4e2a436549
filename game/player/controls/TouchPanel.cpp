#include "game/player/controls/TouchPanel.h"
#include "engine/core/Clock.h"
#include "engine/input/Input.h"
#include "engine/widgets/UIPanel.h"

COMPONENT(TouchPanel);

static constexpr float cFadeTime = 0.25f;

static bool AreOthersInUse()
{
	static const Input::Axis cSticks[] = { Input::Axis("JA1+"), Input::Axis("JA2+"), Input::Axis("JA3+"), Input::Axis("JA4+") };
	return Input::IsAnyPressed() || Input::GetMouseDelta() != Vec2() || std::ranges::any_of(cSticks, [](Input::Axis inAxis) { return Input::GetRaw(inAxis) != 0; });
}

bool TouchPanel::AreFingersInUse() { return m_InUse == EInUse::Fingers || (m_InUse == EInUse::Unknown && Input::HasTouchScreen()); }

void TouchPanel::OnEnabled() { GetObject().Need<UIPanel>().m_Alpha = GetAlpha(); }

void TouchPanel::OnFrame()
{
	Vec2 cursor;
	const std::vector<Touch> &touches = Input::GetTouches();
	const bool hasTouchBegun = std::ranges::find(touches, ETouch::Began, &Touch::m_Phase) != touches.end();	// When a click ends the cursor may be locked again
	if (hasTouchBegun) m_InUse = Input::GetCursor(cursor)? EInUse::Others : EInUse::Fingers;	// In menus a click is a touch
	else if (touches.empty() && AreOthersInUse()) m_InUse = EInUse::Others;
	float &alpha = GetObject().Need<UIPanel>().m_Alpha;
	alpha = MoveTowards(alpha, GetAlpha(), float(Clock::SteadyDelta()) / cFadeTime);
}
