#include "game/enemies/turrets/TurretBrain.h"
#include "game/core/Checking.h"
#include "game/perception/GroupManager.h"
#include "game/weapons/damage/BattleManager.h"

COMPONENT(TurretBrain);

static constexpr int32_t cTurretGroup = 100;

void TurretBrain::OnCreated()
{
	m_Destruction = GetObject().Get<Destruction>();
	Checking::NullCheck(m_Destruction, "Destruction", this);
	m_Destruction->OnDestructionEvent.Add(this, &TurretBrain::TurretDestroyed);
}

void TurretBrain::OnEnabled() { GroupManager::Register(*this, GroupManager::Side::Player, cTurretGroup); }

void TurretBrain::OnDisabled()
{
	BattleManager::Unregister(*this);
	GroupManager::Unregister(*this);
}

bool TurretBrain::TurretDestroyed(Destruction &, float, Destruction::DamageType)
{
	SetEnabled(false);
	return true;
}
