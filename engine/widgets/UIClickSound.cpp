#include "engine/widgets/UIClickSound.h"
#include "engine/sound/AudioSource.h"

COMPONENT(UIClickSound);

void UIClickSound::OnClicked() { if (IsEnabled()) AudioSource::PlayAt(m_Clip, { }); }
