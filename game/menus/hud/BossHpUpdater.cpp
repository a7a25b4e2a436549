#include "game/core/Checking.h"
#include "game/menus/hud/BossHpUpdaterGUI.h"
#include "game/weapons/damage/Destruction.h"

/// On a boss: shows his name and health on the HUD while it is enabled
class BossHpUpdater : public Component
{
public:
	FIELD(std::string, m_BossName, "Ruzudo");

private:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnDisabled() override								{ BossHpUpdaterGUI::ShowBar(false); }
	void				OnHPChanged(Destruction &inSender, float inActualSP, float inActualHP);

	Ref<Destruction>	m_Destruction;
};

COMPONENT(BossHpUpdater);

void BossHpUpdater::OnCreated()
{
	m_Destruction = GetObject().GetBelow<Destruction>();
	Checking::NullCheck(m_Destruction, "Destruction", this);
}

void BossHpUpdater::OnEnabled()
{
	m_Destruction->OnHPSPChangedEvent.Add(this, &BossHpUpdater::OnHPChanged, ELasts::WhileEnabled);
	BossHpUpdaterGUI::ShowBar(true);
	BossHpUpdaterGUI::SetName(m_BossName);
	OnHPChanged(*m_Destruction, m_Destruction->ActualSP(), m_Destruction->ActualHP());
}

void BossHpUpdater::OnHPChanged(Destruction &inSender, float, float inActualHP)
{
	BossHpUpdaterGUI::UpdateHP(inSender.MaxHP() > 0? inActualHP / inSender.MaxHP() : 0);
}
