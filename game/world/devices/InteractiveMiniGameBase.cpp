#include "game/world/devices/InteractiveMiniGameBase.h"
#include "game/menus/ingame/InGameMenu.h"
#include "game/presentation/SpeechTable.h"
#include "game/weapons/damage/BattleManager.h"
#include "game/world/Wiring.h"

static constexpr float cShowDelay = 0.3f;

void InteractiveMiniGameBase::OnEnabled()
{
	InteractiveUsableObject::OnEnabled();
	m_Blocking = false;														// A request that was waiting when the object was switched off has been cancelled
	BattleManager::OnBattleStart.Add(this, [this](int) { ShowStatus(); }, ELasts::WhileEnabled);
	BattleManager::OnBattleEnd.Add(this, &InteractiveMiniGameBase::ShowStatus, ELasts::WhileEnabled);
	ShowStatus();
}

bool InteractiveMiniGameBase::GetIsEnabled() const
{
	return BattleManager::GetCombatantsCount() == 0;
}

bool InteractiveMiniGameBase::OnUse()
{
	if (!GetIsEnabled())
	{
		SayNotNow();
		return false;
	}
	if (m_Solved || m_Blocking) return false;
	m_Blocking = true;
	ShowStatus();
	StartTask(this, Show());
	return InteractiveUsableObject::OnUse();
}

void InteractiveMiniGameBase::SayNotNow()
{
	// Says nothing while the game waits for the end of a spoken line, which may even be the same line
	if (m_SpeechBlocked || SpeechTable::GetNumAwaitedLines() > 0) return;
	const auto onFinished = [self = Ref<InteractiveMiniGameBase>(this)](const std::string &) { if (self) self->m_SpeechBlocked = false; };
	m_SpeechBlocked = SpeechTable::PlaySpeech("AWA00_000.S", nullptr, onFinished) >= 0;	// PlaySpeech never reports the end of an unknown line
}

Task InteractiveMiniGameBase::Show()
{
	co_await Seconds(cShowDelay);
	while (InGameMenu::GetView() == InGameMenu::View::Pause) co_await NextFrame();	// The press still counts if the player pauses right after it
	const Ref<InteractiveMiniGameBase> self = this;
	const auto onSuccess = [self](int32_t inMoneyReward) { if (self) self->OnSuccess(inMoneyReward); };
	const auto onFailed = [self]() { if (self) self->OnFailed(); };
	InGameMenu::StartMiniGame(m_Type, onSuccess, onFailed, GetParameter());
}

void InteractiveMiniGameBase::OnSuccess(int32_t)
{
	RekeaseButton();
	m_Solved = true;
	m_Blocking = false;
	ShowStatus();
	SendBehaviourMessage(*this, "MESSAGE_ONESHOT", m_SendOneShotOnSuccess);
}

void InteractiveMiniGameBase::OnFailed()
{
	m_Blocking = false;
	ShowStatus();
}

void InteractiveMiniGameBase::ShowStatus()
{
	using enum StatusLight::EStatus;
	if (!m_StatusLight) return;
	if (m_Solved) m_StatusLight->Show(Used);
	else if (m_Blocking) m_StatusLight->Show(Busy);
	else m_StatusLight->Show(IsLocked()? Locked : Ready);
}
