#include "game/weapons/damage/BattleManager.h"
#include "engine/core/ComponentClass.h"

COMPONENT(BattleManager);

template <class T> static bool Add(std::vector<Ref<T>> &ioList, T &inOne)
{
	if (std::find(ioList.begin(), ioList.end(), &inOne) != ioList.end()) return false;
	ioList.emplace_back(&inOne);
	return true;
}

template <class T> static bool Remove(std::vector<Ref<T>> &ioList, const T &inOne)
{
	return std::erase_if(ioList, [&inOne](const Ref<T> &inEntry) { return inEntry == &inOne; }) > 0;
}

bool BattleManager::Register(IBrain &inBrain) { return Add(m_Agents, inBrain); }
bool BattleManager::Unregister(IBrain &inBrain) { return Remove(m_Agents, inBrain); }
bool BattleManager::RegisterSpawner(Component &inSpawner) { return Add(m_Spawners, inSpawner); }
bool BattleManager::UnregisterSpawner(Component &inSpawner) { return Remove(m_Spawners, inSpawner); }

int BattleManager::GetCombatantsCount()
{
	auto isThere = [](const auto &inEntry) { return bool(inEntry); };		// An agent or spawner that was destroyed without being unregistered doesn't count
	return int(std::ranges::count_if(m_Agents, isThere)) + std::ranges::any_of(m_Spawners, isThere);
}

void BattleManager::NotifyDeath(IBrain &inBrain) { OnDeath.Raise(GetCombatantsCount() - 1, inBrain); }

void BattleManager::OnEnabled() { m_PollTask.Start(this, Poll()); }

void BattleManager::OnDestroyed()
{
	m_Agents.clear();
	m_Spawners.clear();
}

Task BattleManager::Poll()
{
	for (int before = 0;; co_await Seconds(0.5))
	{
		const int count = GetCombatantsCount();
		const bool isRunning = count > 0;
		if (std::exchange(m_IsBattleRunning, isRunning) != isRunning)
		{
			if (isRunning) OnBattleStart.Raise(count);
			else OnBattleEnd.Raise();
		}
		if (std::exchange(before, count) != count) OnBattleUpdate.Raise(count);
	}
}
