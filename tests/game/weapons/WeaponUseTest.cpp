#include "game/player/rig/fp_FPSCamera.h"
#include "game/weapons/shooting/fp_FPSShooter.h"
#include "tests/support/ApprovedEvents.h"
#include "tests/support/WeaponArena.h"

struct WeaponUseTest : WeaponArena { };

/// What is seen and heard of a weapon of each kind when it is fired at flesh and at a wall, emptied, reloaded and put away
TEST_F(WeaponUseTest, IsAsEver)
{
	ApprovedEvents uses("Weapons");
	for (const Weapon weapon : { Weapon::Paralyzer, Weapon::M1912Future, Weapon::RemShotGun, Weapon::AK48, Weapon::Bow, Weapon::Crossbow, Weapon::MiniGun,
		Weapon::Rarira, Weapon::ChainSaw, Weapon::FragGrenade, Weapon::TripMine })
	{
		const bool isMine = weapon == Weapon::TripMine;
		const auto begin = [=, this]()
		{
			Enter("<use template='Enemies/Humanoid' at='0 0 1.6' turn='0 180 0' health='1e8' headHealth='1e8' armHealth='1e8' flinch='0'><ZombieBrain enabled='false'/></use>");
			Take(weapon);
			if (isMine) PlayerStatus::m_Player->Camera->SetYaw(180);
			Run(1.5);
		};
		const auto shoot = [&uses](double inHeldFor, double inAfterwards)
		{
			Press(ButtonType::Fire, true);
			uses.Watch(inHeldFor);
			Press(ButtonType::Fire, false);
			uses.Watch(inAfterwards);
		};
		EXPECT_EQ(uses.Compare(ToName(weapon), begin, [&]()
		{
			fp_FPSPlayer &player = *PlayerStatus::m_Player;
			if (!isMine) player.Camera->SetAngle(0, 15);						// At his chest
			shoot(1.2, 1.5);
			if (!isMine) player.Camera->SetAngle(90, 0);
			player.SetState("Zoom", true);
			if (player.CurrentShooter() != nullptr) player.CurrentShooter()->SetAmmoCount(2);
			shoot(1.5, 4);
			player.SetWeapon(0, true);
			uses.Watch(1);
		}), "");
	}
}
