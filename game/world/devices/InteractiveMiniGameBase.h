#pragma once
#include "game/world/InteractiveObject.h"
#include "game/world/devices/StatusLight.h"
#include "game/world/minigames/MiniGameBase.h"

/// A terminal that opens a minigame, unless there is a fight. When the minigame is solved, the terminal sends "MESSAGE_ONESHOT"
class InteractiveMiniGameBase : public InteractiveUsableObject
{
public:
	FIELD(MiniGameBase::MiniGameType, m_Type);
	FIELD(std::vector<Ref<SceneObject>>, m_SendOneShotOnSuccess);
	FIELD(Ref<StatusLight>, m_StatusLight);
	FIELD(bool, m_Solved);

	bool				OnUse() override;
	virtual void		OnSuccess(int32_t inMoneyReward);
	virtual void		OnFailed();
	virtual std::string	GetParameter() const = 0;							///< Passed to the minigame's screen

protected:
	void				OnEnabled() override;
	bool				GetIsEnabled() const override;
	bool				GetIsVisible() const override						{ return !m_Solved; }
	virtual bool		IsLocked() const									{ return !GetIsEnabled(); }
	void				ShowStatus();

private:
	void				SayNotNow();
	Task				Show();

	bool				m_Blocking = false;									///< True from the request for the minigame until the minigame's end
	bool				m_SpeechBlocked = false;
};
