#include "engine/picture/FramePace.h"
#include <algorithm>

void FramePace::Add(double inMilliseconds, bool inMayBeRough)
{
	static constexpr double cMost = 16;										// Milliseconds that a frame may take, a little less than a 60th of a second
	// Milliseconds that a frame may take at the next larger size. This is well below cMost, so that the size doesn't change to and fro
	static constexpr double cEasy = 14;
	// The picture gets smaller when slow frames outnumber the others by cNumSlow, and larger when fast frames outnumber the others by cNumFast
	static constexpr int cNumSlow = 12, cNumFast = 60;

	m_NumSlow = std::max(0, m_NumSlow + (inMilliseconds > cMost? 1 : -1));
	if (m_NumSlow == cNumSlow)
	{
		m_NumSlow = m_NumFast = 0;
		++m_Step;
	}
	m_Step = std::min(m_Step, inMayBeRough? cLastRough : cLast);
	if (m_Step == 0) return;
	// Milliseconds that a frame would take at the next larger size, if the time grows with the picture's width
	const double larger = inMilliseconds * cParts[m_Step - 1] / cParts[m_Step];
	m_NumFast = std::max(0, m_NumFast + (larger < cEasy? 1 : -1));
	if (m_NumFast < cNumFast) return;
	m_NumSlow = m_NumFast = 0;
	--m_Step;
}
