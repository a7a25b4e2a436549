#include "engine/widgets/UIButton.h"
#include "engine/core/Clock.h"
#include "engine/input/Input.h"
#include "engine/widgets/UI.h"
#include "engine/widgets/UIInput.h"
#include "engine/widgets/UIWidget.h"
#include <utility>

COMPONENT(UIButton, .m_Priority = -50);

static std::vector<UIButton *> sButtons;

static void KeepOwnColor(const Ref<UIWidget> &inTarget, Color &ioNormal) { if (inTarget && ioNormal == Color()) ioNormal = inTarget->m_Color; }

void UIButton::OnCreated()
{
	UIControl::OnCreated();
	if (!m_Target) m_Target = GetObject().GetBelow<UIWidget>(true);
	KeepOwnColor(m_Target, m_Normal);
	for (UITint &tint : m_AlsoTints) KeepOwnColor(tint.m_Target, tint.m_Normal);
	sButtons.push_back(this);
	Show(1);
}

void UIButton::OnDestroyed() { std::erase(sButtons, this); }

void UIButton::OnFrame()
{
	static uint64_t lastFrame = 0;									// One press is for one button, though it may uncover the next
	if (m_Axis.empty()) return;
	const bool isPushed = Input::GetRaw(Input::Axis(m_Axis)) > 0.5f;
	const bool isNew = !std::exchange(m_WasAxisPushed, isPushed) && isPushed;
	if (isNew && lastFrame != Clock::Frame() && !Input::IsCursorLocked() && UI::Click(GetObject())) lastFrame = Clock::Frame();
}

void UIButton::ShowAll()
{
	static constexpr double cSeconds = 0.1;
	const float part = float(std::min(Clock::RealDelta() / cSeconds, 1.0));
	for (UIButton *button : sButtons) if (button->GetObject().IsActive()) button->Show(part);
}

/// A widget is written only while its colour has to change: others may tint it in between
void UIButton::Show(float inPart)
{
	const bool isHovered = UIInput::GetHovered() == &GetObject() || UI::GetFocused() == &GetObject();
	m_Fades.resize(1 + m_AlsoTints.size());
	for (size_t i = 0; i < m_Fades.size(); ++i)
	{
		const UITint *const tint = i > 0? &m_AlsoTints[i - 1] : nullptr;
		const Ref<UIWidget> &target = tint != nullptr? tint->m_Target : m_Target;
		auto pick = [&](const Color &inNormal, const Color &inHover, const Color &inPressed, const Color &inDisabled) { return !IsEnabled()? inDisabled : m_IsPressed? inPressed : isHovered? inHover : inNormal; };
		const Color color = tint != nullptr? pick(tint->m_Normal, tint->m_Hover, tint->m_Pressed, tint->m_Disabled) : pick(m_Normal, m_Hover, m_Pressed, m_Disabled);
		Fade &fade = m_Fades[i];
		if (!target) continue;
		if (color != fade.m_To) fade = { target->m_Color, color, 0 };
		if (fade.m_Part >= 1) continue;
		fade.m_Part = std::min(fade.m_Part + inPart, 1.0f);
		target->m_Color = fade.m_Part < 1? Lerp(fade.m_From, color, fade.m_Part) : color;
	}
}
