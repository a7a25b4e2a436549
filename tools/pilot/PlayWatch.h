#pragma once
#include "engine/core/SceneObject.h"

class AudioSource;
class UILabel;

/// Logs an error for what a player would complain about: texts and prompts that stay, harm while he can't act, fights that never began,
/// sounds that never end, missing music
class PlayWatch
{
public:
	void				Update();											///< After each frame

private:
	/// Seconds for which something has been the case, without menus
	struct Duration
	{
		bool			Exceeds(double inLimit, bool inIsTrue);				///< True once, when it has lasted for too long

		double			m_Seconds = 0;
	};

	struct Loop
	{
		Ref<AudioSource> m_Source;
		double			m_Seconds = 0;
	};

	void				CheckText(const UILabel *inLabel, std::string &ioText, Duration &ioDuration, double inLimit);
	void				CheckPrompts();
	void				CheckHarm();
	void				CheckSounds();
	void				CheckMusic();
	void				CheckWholeLevel();

	Ref<SceneObject>	m_Body;												///< The player of the level that is being watched
	std::string			m_Subtitle, m_Message;
	Duration			m_SubtitleTime, m_MessageTime, m_DodgeTime, m_HelplessTime, m_SilenceTime;
	Vec3				m_PromptPlace;										///< Where he stood when the use prompt appeared
	bool				m_HasPrompt = false;
	float				m_Health = 0;
	float				m_Harm = 0;											///< In the present cut-scene
	std::vector<Loop>	m_Loops;
	double				m_NextSoundCheck = 0;
	bool				m_HasEnded = false;
};
