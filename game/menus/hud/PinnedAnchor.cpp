#include "engine/widgets/UIAnchor.h"
#include "game/enemies/special/PinnedPlayer.h"

/// Moves a part of the HUD while a brute holds the player down, since the prompts to dodge need its place
class PinnedAnchor : public Component
{
	FIELD(Vec2, m_Offset);													///< From its usual place, in widths and heights of the screen

	void			OnCreated() override									{ m_Anchor = &GetObject().Need<UIAnchor>(); }
	void			OnFrame() override										{ m_Anchor->m_RelativeOffset = PinnedPlayer::m_Holder? m_Offset : Vec2(); }

	Ref<UIAnchor>	m_Anchor;
};
COMPONENT(PinnedAnchor, .m_Priority = -65);									// Runs before the anchor, which uses its values
