#include "engine/picture/Picture.h"
#include "engine/widgets/UIAnchor.h"
#include "game/enemies/special/PinnedPlayer.h"

/// Moves a part of the HUD while a brute holds the player down, since the prompts to dodge need its place
class PinnedAnchor : public Component
{
	FIELD(Vec2, m_Offset);													///< From its usual place, in widths and heights of the screen
	FIELD(float, m_WidestScreen, 100);										///< Width by height. On wider ones it is in nobody's way

	void			OnCreated() override;
	void			OnFrame() override;

	Ref<UIAnchor>	m_Anchor;
	Vec2			m_Usual;
};
COMPONENT(PinnedAnchor, .m_Priority = -65);									// Runs before the anchor, which uses its values

void PinnedAnchor::OnCreated()
{
	m_Anchor = &GetObject().Need<UIAnchor>();
	m_Usual = m_Anchor->m_RelativeOffset;
}

void PinnedAnchor::OnFrame()
{
	const bool isNarrow = float(Picture::GetWidth()) <= m_WidestScreen * float(Picture::GetHeight());
	m_Anchor->m_RelativeOffset = PinnedPlayer::m_Holder && isNarrow? m_Usual + m_Offset : m_Usual;
}
