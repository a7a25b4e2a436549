#include "engine/picture/StillPicture.h"
#include "engine/core/Clock.h"

COMPONENT(StillPicture);

void StillPicture::MarkChanged()
{
	static uint32_t sNumPictures = 0;
	m_Number = ++sNumPictures;
	m_ChangedAt = Clock::SinceStart();
}

uint32_t StillPicture::GetNumber() const { return IsLive() && Clock::SinceStart() >= m_ChangedAt + double(m_Settles)? m_Number : 0; }
