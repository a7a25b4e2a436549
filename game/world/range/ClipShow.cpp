#include "game/world/range/ClipShow.h"
#include "engine/animation/Animation.h"

COMPONENT(ClipShow);

static constexpr float cFade = 0.2f;										// Seconds

Task ClipShow::Show()
{
	const Ref<Animation> figure = GetObject().GetBelow<Animation>();
	for (size_t next = size_t(m_First); figure && !figure->m_Clips.empty(); ++next)
	{
		const AnimationClip &clip = *figure->m_Clips[next % figure->m_Clips.size()];
		const bool isLoop = clip.m_WrapMode == EWrapMode::Loop;
		if (m_Sign) m_Sign->SetText(clip.GetName());
		figure->CrossFade(clip.GetName(), cFade);
		co_await Seconds(clip.m_Length * (isLoop? 2 : 1) + (isLoop? 0 : m_Pause));
	}
}
