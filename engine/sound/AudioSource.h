#pragma once
#include "engine/core/SceneObject.h"
#include "engine/sound/AudioClip.h"

/// Plays a clip from where its object is. Without a sound device its position advances all the same, so that the end always comes.
/// It plays in real time: who wants slowed sound writes the pitch. Falling silent goes with the object or the component
class AudioSource final : public Component
{
public:
							~AudioSource() override;

	FIELD(Res<AudioClip>, m_Clip);											///< None plays nothing. Another one counts from the next Play; all other fields act at once
	FIELD(float, m_Volume, 1);
	FIELD(float, m_Pitch, 1);
	FIELD(bool, m_IsLooped, false);											///< Cleared while it plays: the pass is played out
	FIELD(bool, m_PlaysWhenEnabled, true);
	FIELD(float, m_Spatial, 1);												///< 0 is heard the same everywhere, as flat clips always are
	FIELD(float, m_MinDistance, 2);											///< At full volume up to here
	FIELD(float, m_MaxDistance, 40);										///< Silent from here on

	void				Play(float inDelay = 0);							///< From the start; seconds of real time. Nothing while switched off
	void				Stop();												///< Also what was played over it
	void				PlayOnce(const Res<AudioClip> &inClip, float inVolume = 1);	///< Over what is playing
	bool				IsPlaying() const									{ return m_Main.m_Clip || !m_Over.empty(); }	///< Also while a delay runs, and while a clip of PlayOnce does
	float				GetPosition() const									{ return float(m_Main.m_Position); }			///< Seconds; 0 when it has ended
	void				SetPosition(float inSeconds);						///< Of what is playing

	static AudioSource *PlayAt(const Res<AudioClip> &inClip, const Vec3 &inPoint, float inVolume = 1);	///< On an object "_TempSound" that ends with the sound. None without a clip

	static void			HoldWorld(bool inIsHeld);							///< In a pause: what has a place in the world falls silent, and goes on from there afterwards. Flat sounds play on

private:
	friend class SoundModel;
	void				OnEnabled() override;
	void				OnDisabled() override								{ Stop(); }

	/// One clip being played
	struct Voice
	{
		Res<AudioClip>	m_Clip;												///< None: it is silent
		double			m_Position = 0, m_Delay = 0;						///< Seconds
		float			m_Volume = 1;
		int				m_Channel = -1;										///< Of the device; none while nobody hears it
		uint64_t		m_BeganIn = 0;										///< Frame
	};
	void				Begin(Voice &outVoice, const Res<AudioClip> &inClip, float inVolume, float inDelay);

	Voice				m_Main;
	std::vector<Voice>	m_Over;
	bool				m_IsListed = false;									///< Among those that play, or did in the last frame
	bool				m_IsTemporary = false;								///< Its object ends with the sound
};

/// The player's ears: the first enabled one counts. Without any, only flat clips are heard
class AudioListener final : public Component
{
public:
	static const AudioListener *GetFirst();

private:
	void				OnEnabled() override;
	void				OnDisabled() override;
};
