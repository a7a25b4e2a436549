#include "game/world/devices/InteractiveMiniGameKeyPad.h"
#include "engine/core/Random.h"

COMPONENT(InteractiveMiniGameKeyPad);

void InteractiveMiniGameKeyPad::OnCreated()
{
	InteractiveMiniGameBase::OnCreated();
	TheNumber.clear();
	for (int i = 0; i < m_TheNumberSize; ++i) TheNumber += char('0' + Random::Range(0, 10));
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
