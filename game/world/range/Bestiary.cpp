#include "game/core/components/OneShotBehaviour.h"
#include "game/perception/GroupManager.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include "game/world/InteractiveObject.h"

/// A button that releases enemies, which attack the player
class CallButton : public InteractiveUsableObject
{
	FIELD(std::vector<Ref<OneShotBehaviour>>, m_Calls);

	bool GetIsEnabled() const override { return Clock::Now() >= m_NextCall; }

	bool OnUse() override
	{
		if (!GetIsEnabled()) return false;
		m_NextCall = Clock::Now() + 2;
		for (const Ref<OneShotBehaviour> &call : m_Calls)
			if (call) call->DoOneShot();
		return InteractiveUsableObject::OnUse();
	}

	double			m_NextCall = 0;
};
COMPONENT(CallButton);

/// Follows the living enemy that is nearest to the player, so that a rehearsal has something to look at
class NearestEnemyMarker : public Component
{
	FIELD(int, m_NumLiving);

	void OnLate() override
	{
		if (!PlayerStatus::m_Player) return;
		GroupManager::GetAgents(m_Enemies, GroupManager::Side::Enemy);
		std::erase_if(m_Enemies, [](const IBrain *inEnemy) { return !inEnemy->IsActive() || inEnemy->GetChestTransform() == nullptr; });
		m_NumLiving = int(m_Enemies.size());
		if (m_Enemies.empty()) return;

		const Vec3 player = PlayerStatus::m_Player->GetObject().GetPosition();
		auto getDistance = [&player](const IBrain *inEnemy) { return GetDistance(inEnemy->GetRootTransform()->GetPosition(), player); };
		const IBrain &nearest = *std::ranges::min(m_Enemies, { }, getDistance);
		GetObject().SetPosition(Lerp(nearest.GetChestTransform()->GetPosition(), nearest.GetHeadTransform()->GetPosition(), 0.4f));
	}

	std::vector<IBrain *> m_Enemies;
};
COMPONENT(NearestEnemyMarker);
