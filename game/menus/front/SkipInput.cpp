#include "game/menus/front/SkipInput.h"
#include "engine/core/Clock.h"
#include "engine/input/Input.h"
#include <utility>

bool SkipInput::InputEvent()
{
	static const Input::Axis cMenu("Menu"), cBack("MenuBack");
	static constexpr double cLongestGap = 1;
	if (!Input::IsAnyPressed()) return false;
	if (Input::GetRaw(cMenu) > 0 || Input::GetRaw(cBack) > 0) return true;
	return Clock::Now() - std::exchange(m_LastInput, Clock::Now()) < cLongestGap;
}
