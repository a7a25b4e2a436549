#include "engine/core/Clock.h"
#include "engine/input/Input.h"
#include "engine/widgets/UIPanel.h"

/// Lets the controls on the screen fade while keys, the mouse or a gamepad are in use. They stay enabled: who is disabled is dead for
/// keys and pads, too
class TouchPanel : public Component
{
public:
	CLASS_ENUM(EInUse, Unknown, Fingers, Others)

	FIELD(bool, m_IsForOthers);												///< The other way round: it fades while fingers are in use

private:
	void			OnEnabled() override									{ GetObject().Need<UIPanel>().m_Alpha = GetAlpha(); }
	void			OnFrame() override;
	float			GetAlpha() const										{ return (m_InUse == EInUse::Fingers || (m_InUse == EInUse::Unknown && Input::HasTouchScreen())) != m_IsForOthers; }

	STATIC_FIELD(EInUse, m_InUse);											///< Is remembered from level to level
};
COMPONENT(TouchPanel);

static constexpr float cFadeTime = 0.25f;

static bool AreOthersInUse()
{
	static const Input::Axis cSticks[] = { Input::Axis("JA1+"), Input::Axis("JA2+"), Input::Axis("JA3+"), Input::Axis("JA4+") };
	return Input::IsAnyPressed() || Input::GetMouseDelta() != Vec2() || std::ranges::any_of(cSticks, [](Input::Axis inAxis) { return Input::GetRaw(inAxis) != 0; });
}

void TouchPanel::OnFrame()
{
	Vec2 cursor;
	if (!Input::GetTouches().empty()) m_InUse = Input::GetCursor(cursor)? EInUse::Others : EInUse::Fingers;	// In menus a click is a touch
	else if (AreOthersInUse()) m_InUse = EInUse::Others;
	float &alpha = GetObject().Need<UIPanel>().m_Alpha;
	alpha = MoveTowards(alpha, GetAlpha(), float(Clock::SteadyDelta()) / cFadeTime);
}
