#include "game/core/Checking.h"
#include "game/world/devices/InteractiveMiniGameKeyPad.h"
#include "game/world/pickups/Finds.h"

/// A terminal that reveals the code of a keypad, and pays a reward for it
class InteractiveMiniGameHacking : public InteractiveMiniGameBase
{
public:
	FIELD(Ref<InteractiveMiniGameKeyPad>, m_KeyPad);

private:
	void				OnCreated() override;
	void				OnSuccess(int32_t inMoneyReward) override;
	std::string			GetParameter() const override						{ return m_KeyPad->TheNumber; }
};
COMPONENT(InteractiveMiniGameHacking);

void InteractiveMiniGameHacking::OnCreated()
{
	InteractiveMiniGameBase::OnCreated();
	Checking::NullCheck(m_KeyPad, "KeyPad", this);
}

void InteractiveMiniGameHacking::OnSuccess(int32_t inMoneyReward)
{
	InteractiveMiniGameBase::OnSuccess(inMoneyReward);
	m_KeyPad->SetHacked();
	GiveMoney(inMoneyReward);
}
