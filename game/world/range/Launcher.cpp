#include "engine/core/World.h"
#include "game/enemies/boss/BossMissiles.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include "game/world/InteractiveObject.h"

/// A button that shoots a missile at the player who presses it
class LauncherButton : public InteractiveUsableObject
{
	FIELD(Res<Template>, m_Missile);
	FIELD(Ref<SceneObject>, m_Muzzle);
	FIELD(float, m_Pause, 1);												///< Seconds between two shots

	bool			OnUse() override;
	bool			GetIsEnabled() const override							{ return Clock::Now() >= m_NextShot; }
	static Task		GuideCharge(Ref<RuzudoMissileBig> inMissile);

	double			m_NextShot = 0;
};
COMPONENT(LauncherButton);

bool LauncherButton::OnUse()
{
	if (!GetIsEnabled() || !m_Missile || !m_Muzzle) return false;
	m_NextShot = Clock::Now() + m_Pause;
	const SceneObject &missile = World::Copy(*m_Missile, m_Muzzle->GetPosition(), m_Muzzle->GetRotation());
	if (RuzudoMissileBig *const charge = missile.Get<RuzudoMissileBig>()) StartTask(this, GuideCharge(Ref<RuzudoMissileBig>(charge)));
	return InteractiveUsableObject::OnUse();
}

/// Tells the missile in each frame where the player is
Task LauncherButton::GuideCharge(Ref<RuzudoMissileBig> inMissile)
{
	for (; inMissile && PlayerStatus::m_Player; co_await NextFrame())
	{
		inMissile->m_Target = PlayerStatus::m_Player->GetChestTransform();
		inMissile->m_TargetPos = inMissile->m_Target->GetPosition();
	}
}
