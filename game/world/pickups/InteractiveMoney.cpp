#include "game/core/settings/DifficultyDefs.h"
#include "game/world/InteractiveObject.h"
#include "game/world/pickups/Finds.h"

/// Money that lies in a level
class InteractiveMoney : public InteractiveObject
{
public:
	FIELD(int32_t, m_MoneyAmount, 100);										///< Multiplied by the difficulty's factor when this component is created

private:
	void				OnCreated() override;
	bool				OnUse() override;
};
COMPONENT(InteractiveMoney);

void InteractiveMoney::OnCreated()
{
	static constexpr int32_t cMost = 1000000;								// Greatest amount before the factor, so that sums fit into 32 bits
	InteractiveObject::OnCreated();
	m_MoneyAmount = int32_t(DifficultyDefs::m_CurrentMoneyMul * float(std::clamp(m_MoneyAmount, 0, cMost)));
	GetMissionStatistic().m_Other.MoneyCollectedTotal += m_MoneyAmount;
}

bool InteractiveMoney::OnUse()
{
	GiveMoney(m_MoneyAmount);
	GetMissionStatistic().m_Other.MoneyCollected += m_MoneyAmount;
	return InteractiveObject::OnUse();
}
