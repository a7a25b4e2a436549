#include "game/world/devices/InteractiveMiniGameKeyPad.h"
#include "engine/core/Random.h"

COMPONENT(InteractiveMiniGameKeyPad);

void InteractiveMiniGameKeyPad::OnCreated()
{
	static constexpr int cMostDigits = 16;
	InteractiveMiniGameBase::OnCreated();
	TheNumber.clear();
	for (int i = 0; i < std::min(m_TheNumberSize, cMostDigits); ++i) TheNumber += char('0' + Random::Range(0, 10));
}

void InteractiveMiniGameKeyPad::SetHacked()
{
	m_IsHacked = true;
	ShowStatus();
}

std::string InteractiveMiniGameKeyPad::GetParameter() const
{
	return m_IsHacked? TheNumber + "|True" : "XXXXXXXXXX|False";
}
