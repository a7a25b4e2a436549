#include "tools/kit/sounds/Filter.h"

Reverb::Reverb(float inSeconds, float inHighest, float inSize) : m_Damping(1 - std::exp(-2 * cPi * inHighest / Track::cRate))
{
	// Seconds. Multiples of these delays seldom coincide
	static constexpr float cDelays[cLines] = { 0.0113f, 0.0137f, 0.0171f, 0.0193f, 0.0229f, 0.0271f, 0.0313f, 0.0371f };
	for (int i = 0; i < cLines; ++i)
	{
		m_Lines[i].m_Samples.resize(std::max<size_t>(1, size_t(cDelays[i] * inSize * Track::cRate)));
		m_Lines[i].m_Back = std::pow(0.001f, cDelays[i] * inSize / std::max(inSeconds, 0.01f));
	}
}

void Reverb::Push(float inLeft, float inRight)
{
	float out[cLines], sum = 0;
	for (int i = 0; i < cLines; ++i)
	{
		Line &line = m_Lines[i];
		line.m_Dull += m_Damping * (line.m_Samples[line.m_At] - line.m_Dull);
		sum += out[i] = line.m_Dull * line.m_Back;
	}
	m_Left = out[0] - out[2] + out[4] - out[6];
	m_Right = out[1] - out[3] + out[5] - out[7];
	for (int i = 0; i < cLines; ++i)
	{
		Line &line = m_Lines[i];
		line.m_Samples[line.m_At] = out[i] - sum * (2.0f / cLines) + (i % 2 == 0? inLeft : inRight);
		if (++line.m_At == line.m_Samples.size()) line.m_At = 0;
	}
}
