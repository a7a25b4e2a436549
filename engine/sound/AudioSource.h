#pragma once
#include "engine/core/SceneObject.h"
#include "engine/sound/AudioClip.h"

/// Plays a clip from where its object is. Without a sound device its position advances all the same, so that the end always comes.
/// It plays in real time: who wants slowed sound writes the pitch. Falling silent goes with the object or the component
class AudioSource final : public Component
{
public:
	FIELD(Res<AudioClip>, m_Clip);											///< None plays nothing. All fields may be written at any time
	FIELD(float, m_Volume, 1);
	FIELD(float, m_Pitch, 1);
	FIELD(bool, m_IsLooped, false);											///< Cleared while it plays: the pass is played out
	FIELD(bool, m_PlaysWhenEnabled, true);
	FIELD(float, m_Spatial, 1);												///< 0 is heard the same everywhere, as flat clips always are
	FIELD(float, m_MinDistance, 2);											///< At full volume up to here
	FIELD(float, m_MaxDistance, 40);										///< Silent from here on

	void				Play(float inDelay = 0);							///< From the start; seconds of real time
	void				Stop();
	void				PlayOnce(const Res<AudioClip> &inClip, float inVolume = 1);	///< Over what is playing
	bool				IsPlaying() const;									///< Also while a delay runs
	float				GetPosition() const;								///< Seconds; 0 when it has ended
	void				SetPosition(float inSeconds);

	static AudioSource *PlayAt(const Res<AudioClip> &inClip, const Vec3 &inPoint, float inVolume = 1);	///< On an object "_TempSound" that ends with the sound. None without a clip

private:
	friend class SoundDevice;
	void				OnEnabled() override;
	void				OnDisabled() override;

	std::unique_ptr<struct Voices> m_Voices;
};

/// The player's ears: the first enabled one counts
class AudioListener final : public Component
{
	void				OnEnabled() override;
	void				OnDisabled() override;
};
