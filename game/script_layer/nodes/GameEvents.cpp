#include "game/script_layer/nodes/GameEvents.h"
#include "engine/core/Log.h"
#include "game/player/PlayerStatus.h"
#include "game/weapons/damage/BattleManager.h"
#include "game/weapons/inventory/Inventory.h"

COMPONENT(Flow_OnBattleStateChanged);
COMPONENT(Flow_OnHitOrDestroyed);
COMPONENT(Flow_OnInventoryLoaded);
COMPONENT(Flow_OnWeaponChanged);
COMPONENT(Flow_OnAmmoChanged);

using WeaponID = WeaponDefs::WeaponID;

static const char *IsHeard(const EventBase &inEvent) { return inEvent.HasListeners()? "True" : "False"; }

void Flow_OnBattleStateChanged::OnEnabled()
{
	BattleManager::OnBattleStart.Add(this, [this](int inCombatants)
	{
		Log::Info("Battle Statred ?", IsHeard(BattleStart), "Combatants = ", inCombatants);
		BattleStart.Raise({ inCombatants });
	}, ELasts::WhileEnabled);
	BattleManager::OnBattleUpdate.Add(this, [this](int inCombatants)
	{
		Log::Info("Battle Updated?", IsHeard(BattleUpdate), "Combatants = ", inCombatants);
		BattleUpdate.Raise({ inCombatants });
	}, ELasts::WhileEnabled);
	BattleManager::OnBattleEnd.Add(this, [this]()
	{
		Log::Info("Battle Ended ?", IsHeard(BattleEnd));
		BattleEnd.Raise({ 0 });
	}, ELasts::WhileEnabled);
}

void Flow_OnHitOrDestroyed::OnCreated()
{
	m_Destruction = GetObject().GetBelow<Destruction>(EInactive::Include);
	if (!m_Destruction) Log::Error("[", GetObject().GetName(), "]Destruction is NULL");
}

void Flow_OnHitOrDestroyed::OnEnabled()
{
	if (!m_Destruction) return;
	m_Destruction->OnDamageReceivedEvent.Add(this, &Flow_OnHitOrDestroyed::OnDamage, ELasts::WhileEnabled);
	m_Destruction->OnDestructionEvent.Add(this, &Flow_OnHitOrDestroyed::OnDestruction, ELasts::WhileEnabled);
}

bool Flow_OnHitOrDestroyed::OnDamage(const Destruction::Damage &inDamage)
{
	DamageEvent.Raise({ inDamage.m_Type });
	return true;
}

bool Flow_OnHitOrDestroyed::OnDestruction(Destruction &, float, Destruction::DamageType inType)
{
	DestroyedEvent.Raise({ inType });
	return true;
}

void Flow_OnInventoryLoaded::OnEnabled()
{
	Inventory *const inventory = PlayerStatus::m_Inventory.Get();
	if (inventory != nullptr) inventory->OnInventoryLoaded.Add(this, [this]() { InventoryWasLoaded.Raise(); }, ELasts::WhileEnabled);
}

void Flow_OnWeaponChanged::OnEnabled()
{
	Inventory *const inventory = PlayerStatus::m_Inventory.Get();
	if (inventory == nullptr) return;
	auto relay = [this](auto &ioFrom, auto &ioTo) { ioFrom.Add(this, [&ioTo](WeaponID inWeapon) { ioTo.Raise({ inWeapon }); }, ELasts::WhileEnabled); };
	relay(inventory->OnCurrentWeaponChanged, CurrentWeaponChanged);
	relay(inventory->OnWeaponAvailable, WeaponAvailable);
	relay(inventory->OnWeaponUnavailable, WeaponUnavailable);
}

void Flow_OnAmmoChanged::OnEnabled()
{
	Inventory *const inventory = PlayerStatus::m_Inventory.Get();
	if (inventory == nullptr) return;
	auto relayClip = [this](WeaponID inWeapon, int inInClip, int, int inTotal) { CurrentAmmoChanged.Raise({ inWeapon, inInClip, inTotal }); };
	auto relayReserve = [](auto &ioTo) { return [&ioTo](WeaponID inWeapon, int, int, int inTotal) { ioTo.Raise({ inWeapon, -1, inTotal }); }; };
	inventory->OnCurrentAmmoChanged.Add(this, relayClip, ELasts::WhileEnabled);
	inventory->OnCurrentInventoryAmmoChanged.Add(this, relayReserve(CurrentInventoryAmmoChanged), ELasts::WhileEnabled);
	inventory->OnInventoryAmmoChanged.Add(this, relayReserve(InventoryAmmoChanged), ELasts::WhileEnabled);
}
