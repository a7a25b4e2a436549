#pragma once
#include "engine/sound/AudioClip.h"
#include "engine/widgets/UIControl.h"

/// Plays a sound when its object is clicked. The sound goes on when the click closes the screen
class UIClickSound : public UIControl
{
public:
	FIELD(Res<AudioClip>, m_Clip);											///< Must be a .flat clip, which is heard the same everywhere

private:
	void				OnClicked() override;
};
