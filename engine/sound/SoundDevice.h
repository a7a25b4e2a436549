#pragma once
#include "engine/core/Math.h"
#include "engine/sound/AudioClip.h"

/// The facility's own door to the library. It only repeats what the sources' model says, and forgets by itself what isn't told again
class SoundDevice
{
public:
	static constexpr int cMostHeard = 32;
	static constexpr float cMasterVolume = 0.6f;							///< Leaves room for many loud sounds at once, so that the limiter seldom has to act

	struct Heard															///< One voice, as it reaches the ear
	{
		AudioClip *		m_Clip;
		double			m_Position;
		float			m_Volume, m_Pitch;
		bool			m_IsLooped;
		Vec3			m_Direction;										///< In the listener's space, of length 1; zero for what comes from nowhere
		float			m_Spatial;											///< 0: from everywhere
		float			m_Dullness = 0;										///< 1: air and walls have swallowed most of what is high
	};

	static bool			Open(bool inIsForTests = false);					///< For tests: no device, but Mix gives what it would play
	static void			Close();
	static bool			IsOpen();
	static void			SetPaused(bool inIsPaused);

	static int			Play(int inChannel, const Heard &inHeard);			///< Once a frame for each voice. Gives the channel to name next time; -1 begins anew where the position is
	static void			EndFrame();											///< What wasn't named fades out

	static int			CountHeard();
	static constexpr int cMixRate = 48000;
	static std::vector<float> Mix(float inSeconds);							///< Pairs of samples, left and right
};
