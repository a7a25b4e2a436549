#include "game/world/pickups/InteractiveLoot.h"
#include "engine/core/Clock.h"
#include "game/core/components/Passenger.h"
#include "game/core/saves/SlotManager.h"
#include "game/menus/hud/LootRewardGUI.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include "game/world/pickups/Finds.h"

COMPONENT(InteractiveLoot, .m_Operations = { OPERATION(InteractiveLoot, ForceUse) });

static constexpr float cHoverHeight = 0.2f, cHoverRate = 4;					// Metres, radians a second
static constexpr float cSpinSpeed = 180;									// Degrees a second

void InteractiveLoot::OnEnabled()
{
	InteractiveObject::OnEnabled();
	GetObject().GetOrAdd<Passenger>().RideOnFloor();
	if (m_AutoLootTimer > 0) m_Flight.Start(this, FlyToPlayer());
	m_Hover.Start(this, Hover());
}

void InteractiveLoot::OnDisabled()
{
	StopMoving();
	InteractiveObject::OnDisabled();
}

void InteractiveLoot::StopMoving()
{
	m_Flight.Stop();
	m_Hover.Stop();
}

void InteractiveLoot::ForceUse()
{
	StopMoving();
	OnUse();
}

bool InteractiveLoot::OnUse()
{
	const std::shared_ptr<Item> item = std::move(m_Item);					// Takes the item out, so that it can't be given twice
	if (item == nullptr) return false;
	SlotManager::SaveTogether([&]()
	{
		item->Consume();
		OnGiven.Raise();
	});
	for (const std::string &message : item->GetMessages())
	{
		if (item->Type() == Item::ItemType::Money) ShowPickUpMessage(message);
		else LootRewardGUI::ShowReward(message);
	}
	return InteractiveObject::OnUse();
}

Task InteractiveLoot::FlyToPlayer()
{
	co_await Seconds(m_AutoLootTimer);
	if (!PlayerStatus::m_Player) co_return;
	GetObject().Need<Passenger>().Ride(nullptr);
	for (const Ref<SceneObject> chest = PlayerStatus::m_Player->GetChestTransform(); chest; co_await NextFrame())
	{
		const Vec3 from = GetObject().GetPosition();
		GetObject().SetPosition(from + (chest->GetPosition() - from).GetClamped(m_FlightSpeed * Clock::Delta()));
		// Looks for the player in each frame. With longer intervals, the loot would hang before the player's eyes for a moment
		if (m_PlayerTransform && !LookForPlayer()) co_return;
	}
}

Task InteractiveLoot::Hover()
{
	for (float time = 0; m_ObjectToRotate; time += Clock::Delta())
	{
		m_ObjectToRotate->SetLocalPosition(cUp * ((std::sin(cHoverRate * time) + 1) * cHoverHeight / 2));
		m_ObjectToRotate->SetLocalRotation(m_ObjectToRotate->GetLocalRotation() * Quat::FromAxis(cUp, cSpinSpeed * Clock::Delta()));
		co_await NextFrame();
	}
}
