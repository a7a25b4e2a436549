#pragma once
#include "game/enemies/boss/BehaviorScript.h"
#include "game/enemies/boss/BossEnrage.h"
#include "game/enemies/boss/BossTaunts.h"
#include "game/enemies/boss/PrioritySelector.h"

/// One of the things that the boss can do. His brain runs one of them at a time
class PriorityBehaviorBase : public Component, public PrioritySelector::IPriorityObject
{
public:
	FIELD(bool, m_IsRunning);

	bool				WantToRun() override								{ return false; }
	void				Run() override										{ m_IsRunning = true; }
	bool				CanInterrupt() const override						{ return true; }
	void				Interrupt() override								{ m_IsRunning = false; }
	void				OnFinished(bool) override							{ m_IsRunning = false; }
	bool				IsRunning() const override							{ return m_IsRunning; }
	std::string			GetDescription() const override						{ return GetPath(); }

protected:
	static constexpr float cClipFade = 0.3f;

	void				OnCreated() override;
	bool				IsAlive() const;
	double				GetEndOfPause(float inSeconds) const;				///< From now, in game time. It is shorter when he is enraged
	float				PlayClip(const std::string &inName, EWrapMode inWrapMode);		///< Plays a clip over all others, and returns its length
	bool				IsNewTaunt(const std::string &inSpeechID) const;	///< False until he has said all his other lines, too
	void				PlaySpeech(const std::string &inSpeechID, float inProbability);	///< Says it if it is new, and the mission isn't talking

	Ref<BehaviorScript>	m_BehaviorScript;
	Ref<AIController>	m_AIController;
	TaskID				m_WorkTaskID;

private:
	Ref<BossTaunts>		m_Taunts;
	Ref<BossEnrage>		m_Enrage;
};
