#pragma once
#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "game/perception/IBrain.h"

/// Knows whether there is a battle. A battle lasts while enemies fight or are still being spawned. Each level has one manager, which checks twice a second
class BattleManager : public Component
{
public:
	static inline Event<void (int inNumCombatants)> OnBattleStart;
	static inline Event<void (int inNumCombatants)> OnBattleUpdate;			///< Raised when a check finds that the number of combatants has changed
	static inline Event<void (int inNumLeft, IBrain &inBrain)> OnDeath;
	static inline Event<void ()> OnBattleEnd;

	static bool			Register(IBrain &inBrain);							///< Returns false when this brain was registered already
	static bool			Unregister(IBrain &inBrain);						///< Returns false when this brain wasn't registered
	static bool			RegisterSpawner(Component &inSpawner);
	static bool			UnregisterSpawner(Component &inSpawner);
	static int			GetCombatantsCount();								///< All spawners together count as one combatant
	static void			NotifyDeath(IBrain &inBrain);						///< Called by a zombie that has just died and is still registered
	static bool			IsBattleRunning()									{ return m_IsBattleRunning; }
	static void			SetIsBattleRunning(bool inIsRunning)				{ m_IsBattleRunning = inIsRunning; }

	STATIC_FIELD(bool, m_IsBattleRunning);
	STATIC_FIELD(std::vector<Ref<IBrain>>, m_Agents);
	STATIC_FIELD(std::vector<Ref<Component>>, m_Spawners);

private:
	void				OnEnabled() override;
	void				OnDisabled() override								{ m_PollTask.Stop(); }
	void				OnDestroyed() override;
	Task				Poll();

	TaskID				m_PollTask;
};
