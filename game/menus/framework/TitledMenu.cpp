#include "game/menus/framework/TitledMenu.h"
#include "engine/animation/Animation.h"

COMPONENT(TitledMenu);

static constexpr const char *cClip = "MenuTitleLeftLock";

void TitledMenu::OnCreated()
{
	_titleObjectLeftLock = &NeedPart<Animation>(GetObject(), "./TitleObject/LeftComponentLock");
	_titleObjectLeftLock->m_Time = ETime::Real;
	MenuScript_BASE::OnCreated();
}

void TitledMenu::PlayTitle(float inDirection)
{
	AnimationState *const state = _titleObjectLeftLock->Find(cClip);
	if (state == nullptr) return;
	state->m_Time = inDirection > 0? 0 : state->m_Length;
	state->m_Speed = inDirection;
	_titleObjectLeftLock->Play(cClip);
}

void TitledMenu::StopBkgActions() { _titleObjectLeftLock->Stop(); }
