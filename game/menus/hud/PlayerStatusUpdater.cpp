#include "game/menus/hud/PlayerStatusUpdater.h"
#include "game/player/PlayerStatus.h"

COMPONENT(PlayerStatusUpdater);

void PlayerStatusUpdater::OnCreated()
{
	m_THIS = this;
	m_Icons[0].m_Sprite = m_BioHazard;
	m_Icons[1].m_Sprite = m_Radiation;
	for (Icon &icon : m_Icons)
		if (icon.m_Sprite) icon.m_Color = icon.m_Sprite->m_Color;
	if (!m_HPBarFilled.empty() && m_HPBarFilled.front()) m_BarColor = m_HPBarFilled.front()->m_Color;
	for (Icon &icon : m_Icons) icon.Hide();
	PlayerStatus::OnHPChanged.Add(this, &PlayerStatusUpdater::OnHPChanged);	// The bar also listens while a menu hides it
}

void PlayerStatusUpdater::OnDestroyed() { if (m_THIS == this) m_THIS = { }; }

void PlayerStatusUpdater::OnHPChanged(float inActual, float inMaximum)
{
	const float part = inMaximum > 0? inActual / inMaximum : 0;
	const int numLit = std::max(RoundToEven(part * float(m_HPBarFilled.size())), part > 0? 1 : 0);	// A living player has at least one lit segment
	for (int i = 0; i < int(m_HPBarFilled.size()); ++i)
		if (UISprite *const segment = m_HPBarFilled[size_t(i)].Get())
		{
			segment->SetEnabled(i < numLit);
			segment->m_Color = numLit <= m_FewSegments? m_FewColor : m_BarColor;
		}
}

// ---- Icons

static constexpr float cStep = 0.5f;

void PlayerStatusUpdater::Icon::Flash()
{
	if (!m_Sprite) return;
	m_Tweener.Stop();
	m_Sprite->m_Color = m_Color.WithAlpha(0);
	m_Sprite->SetEnabled(true);
	const Tween in = FieldTo(*m_Sprite, "m_Color", m_Color, cStep, { .m_Ease = EEase::InQuad });
	m_Tweener = FieldTo(*m_Sprite, "m_Color", m_Color.WithAlpha(0.5f), cStep / 2, { .m_Delay = cStep, .m_NumLoops = -1, .m_Loop = ELoop::Yoyo }).With(in);
}

void PlayerStatusUpdater::Icon::FadeOut()
{
	m_Tweener.Stop();
	if (m_Sprite) m_Tweener = FieldTo(*m_Sprite, "m_Color", m_Color.WithAlpha(0), cStep, { .m_Ease = EEase::InQuad });
}

void PlayerStatusUpdater::Icon::Hide() { if (m_Sprite) m_Sprite->SetEnabled(false); }

void PlayerStatusUpdater::Show(int inIcon)
{
	if (!m_THIS) return;
	m_THIS->m_FadeOut.Stop();
	m_THIS->m_Icons[inIcon].Flash();
}

void PlayerStatusUpdater::HideAllIcons() { if (m_THIS && !m_THIS->m_FadeOut.IsRunning()) m_THIS->m_FadeOut.Start(m_THIS.Get(), m_THIS->FadeOut()); }

Task PlayerStatusUpdater::FadeOut()
{
	const bool isFlashing = std::any_of(std::begin(m_Icons), std::end(m_Icons), [](const Icon &inIcon) { return inIcon.m_Tweener.IsRunning(); });
	for (Icon &icon : m_Icons) icon.FadeOut();
	if (isFlashing) co_await Seconds(cStep);
	for (Icon &icon : m_Icons) icon.Hide();
}
