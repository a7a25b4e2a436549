#include "game/enemies/boss/BossEnrage.h"
#include "game/enemies/movement/AIController.h"
#include "game/weapons/damage/Destruction.h"

COMPONENT(BossEnrage);

void BossEnrage::OnCreated() { m_Health = GetObject().GetBelow<Destruction>(); }

void BossEnrage::OnFrame()
{
	if (m_IsEnraged || !m_Health || m_Health->ActualHP() >= m_Health->MaxHP() * m_Below) return;
	m_IsEnraged = true;
	AIController &controller = GetObject().Need<AIController>();
	controller.SetSpeeds(controller.SlowSpeed() * m_Speed, controller.FastSpeed() * m_Speed);
}
