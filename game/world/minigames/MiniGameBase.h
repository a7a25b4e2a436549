#pragma once
#include "engine/core/Task.h"
#include "engine/sound/AudioClip.h"
#include "game/world/minigames/IMiniGame.h"

/// Base class of the minigame screens. Their durations in seconds are real seconds
class MiniGameBase : public Component, public IMiniGame
{
public:
	CLASS_ENUM(MiniGameType, Hacking, KeyPad)

	FIELD(Ref<SceneObject>, m_FirstFocus);									///< The key that gets the focus first
	FIELD(Res<AudioClip>, m_ButtonSound);
	FIELD(Res<AudioClip>, m_SuccesSound);

	void				DisEnable()											{ OnClosed.Raise(); }

protected:
	enum class Result { Success, Failure };

	void				OnEnabled() override;
	void				ReportLater(Result inResult, float inSeconds);		///< Drops an earlier result that isn't reported yet
	static void			PlaySound(const Res<AudioClip> &inClip);

private:
	Task				Report(Result inResult, float inSeconds);

	TaskID				m_Report;
};
