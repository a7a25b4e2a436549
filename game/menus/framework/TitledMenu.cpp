#include "game/menus/framework/TitledMenu.h"
#include "engine/animation/Animation.h"
#include "game/core/time/TimeManager.h"

COMPONENT(TitledMenu);

static constexpr const char *cClip = "MenuTitleLeftLock";

void TitledMenu::OnCreated()
{
	_titleObjectLeftLock = &NeedPart<Animation>(GetObject(), "./TitleObject/LeftComponentLock");
	MenuScript_BASE::OnCreated();
}

void TitledMenu::OnFrame()
{
	MenuScript_BASE::OnFrame();
	if (!_titleObjectLeftLock || !_titleObjectLeftLock->IsPlaying(cClip)) return;
	_titleObjectLeftLock->Find(cClip)->m_Speed = m_Direction * TimeManager::WorldTimeCompensation();
}

void TitledMenu::PlayTitle(float inDirection)
{
	AnimationState *const state = _titleObjectLeftLock->Find(cClip);
	if (state == nullptr) return;
	m_Direction = inDirection;
	state->m_Time = inDirection > 0? 0 : state->m_Length;
	state->m_Speed = inDirection;
	_titleObjectLeftLock->Play(cClip);
}

void TitledMenu::StopBkgActions() { _titleObjectLeftLock->Stop(); }
