#include "game/enemies/boss/PriorityBehaviorBase.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "game/core/Checking.h"
#include "game/enemies/movement/AIController.h"
#include "game/presentation/SpeechTable.h"

static constexpr int cClipLayer = 100;

void PriorityBehaviorBase::OnCreated()
{
	m_BehaviorScript = GetObject().Get<BehaviorScript>();
	m_AIController = GetObject().Get<AIController>();
	m_Taunts = GetObject().Get<BossTaunts>();
	m_Enrage = GetObject().Get<BossEnrage>();
	Checking::NullCheck(m_BehaviorScript, "BehaviorScript", this);
	Checking::NullCheck(m_AIController, "AIController", this);
}

bool PriorityBehaviorBase::IsAlive() const { return m_AIController->IsActive(); }

double PriorityBehaviorBase::GetEndOfPause(float inSeconds) const
{
	const bool isEnraged = m_Enrage && m_Enrage->IsEnraged();
	return Clock::Now() + (isEnraged? inSeconds * m_Enrage->m_Pauses : inSeconds);
}

float PriorityBehaviorBase::PlayClip(const std::string &inName, EWrapMode inWrapMode)
{
	return IsAlive()? m_BehaviorScript->PlayAnim(inName, cClipFade, cClipLayer, inWrapMode) : 0;
}

bool PriorityBehaviorBase::IsNewTaunt(const std::string &inSpeechID) const { return !m_Taunts || m_Taunts->IsNew(inSpeechID); }

void PriorityBehaviorBase::PlaySpeech(const std::string &inSpeechID, float inProbability)
{
	const bool speaks = Random::Float() < inProbability, isMissionTalking = SpeechTable::GetNumAwaitedLines() > 0;
	if (!speaks || isMissionTalking || !IsNewTaunt(inSpeechID)) return;
	if (m_Taunts) m_Taunts->Note(inSpeechID);
	SpeechTable::PlaySpeech(inSpeechID, &GetObject());
}
