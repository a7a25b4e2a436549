#pragma once
#include "engine/widgets/UILabel.h"
#include "game/world/minigames/MiniGameBase.h"

/// The screen on which a terminal's code is typed. Its parameter is "4821|True": the code, and whether it was hacked and is shown as a hint
class KeyPad : public MiniGameBase
{
public:
	FIELD(Ref<UILabel>, m_Dial);
	FIELD(Ref<UILabel>, m_HackedNumber);
	FIELD(Ref<UILabel>, m_UnknownNumber);									///< Shown in place of the hint
	FIELD(std::string, m_TheNumber, "123456");
	FIELD(bool, m_Hacked);

	void				SetParameter(const std::string &inParameter) override;
	void				StartMiniGame() override;
	void				StopMiniGame() override								{ }
	int32_t				GetMoneyReward() const override						{ return 0; }

	// ---- For its keys
	void				ButtonPressed(SceneObject *inSender);
	void				ButtonClearPressed(SceneObject *inSender);
	void				ButtonClosePressed(SceneObject *inSender);

private:
	void				ResetDial();
	void				Type(int inDigit);

	std::string			m_CurrentValue;
	bool				m_Blocking = false;									///< The result is due: keys do nothing
};
