#pragma once
#include "engine/widgets/UILabel.h"

/// The credits that the player carries, on the HUD
class MoneyUpdater : public Component
{
public:
	FIELD(Ref<UILabel>, m_MoneyCounter);

	void				MoneyChanged(int32_t inMoney);

private:
	void				OnEnabled() override;
};
