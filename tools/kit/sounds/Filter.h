#pragma once
#include "engine/core/Math.h"
#include "tools/kit/sounds/Track.h"

/// Parts a signal at one frequency into what lies below, around and above it
class Filter
{
public:
	void				Set(float inHertz, float inSharpness)				///< 0.7 has no peak
	{
		const float steep = std::tan(cPi * std::min(inHertz / Track::cRate, 0.48f));
		m_Damping = 1 / inSharpness;
		m_A = 1 / (1 + steep * (steep + m_Damping));
		m_B = steep * m_A;
		m_C = steep * m_B;
	}
	void				Push(float inSample)
	{
		const float rest = inSample - m_Second;
		m_Around = m_A * m_First + m_B * rest;
		m_Low = m_Second + m_B * m_First + m_C * rest;
		m_High = inSample - m_Damping * m_Around - m_Low;
		m_First = 2 * m_Around - m_First;
		m_Second = 2 * m_Low - m_Second;
	}
	float				GetLow() const										{ return m_Low; }
	float				GetAround() const									{ return m_Around * m_Damping; }	///< As loud as it came at its frequency
	float				GetHigh() const										{ return m_High; }

private:
	float				m_Damping = 1, m_A = 0, m_B = 0, m_C = 0;
	float				m_First = 0, m_Second = 0, m_Low = 0, m_Around = 0, m_High = 0;
};

/// Puts each sample through something that remembers; in a round track twice, so that its beginning knows its end
template <class Effect> void PutThrough(std::vector<float> &ioSamples, bool inIsRound, Effect &&inEffect)
{
	if (inIsRound)
		for (size_t i = 0; i < ioSamples.size(); ++i) inEffect(ioSamples[i], i);
	for (size_t i = 0; i < ioSamples.size(); ++i) ioSamples[i] = inEffect(ioSamples[i], i);
}

/// Eight echoes that feed each other
class Reverb
{
public:
	/// The seconds until it has died away; the frequency above which it is dull; size 1 is a room of some metres
						Reverb(float inSeconds, float inHighest, float inSize);
	void				Push(float inLeft, float inRight);

	float				m_Left = 0, m_Right = 0;							///< What comes back

private:
	static constexpr int cLines = 8;

	struct Line { std::vector<float> m_Samples; size_t m_At = 0; float m_Back = 0, m_Dull = 0; };
	Line				m_Lines[cLines];
	float				m_Damping;
};
