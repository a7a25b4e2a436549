#pragma once
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSCamera.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include "game/weapons/inventory/Inventory.h"
#include "game/weapons/shooting/fp_FPSShooter.h"
#include "game/weapons/shooting/fp_FPSWeapon.h"
#include "tests/support/WorldTest.h"

/// A player on a wide floor. The player gets the weapons of the inventory after a few frames, so a test must put weapons into the inventory at once
struct ArmedPlayer : WorldTest
{
	using Weapon = WeaponDefs::WeaponID;
	using Key = ControllerManager::ButtonType;

	static std::string	Gun(const char *inName, const char *inID, const char *inMore = "")
	{
		return Text("<object name='", inName, "' layer='Weapon'><AudioSource/><fp_FPSWeapon m_WeaponID='", inID,
			"' ShakeSpeed='0'/><fp_FPSShooter ProjectileFiringRate='0.1' AmmoInAmmoBox='7'/>", inMore, "</object>");
	}

	void				MakePlayer(const std::string &inGuns, const std::string &inOthers = { })
	{
		Scene("<object name='Managers'><TimeManager/><ControllerManager/><SpeechTable><m_SpeechTable><row m_ID='AWA00_017' m_Text='&amp;'/><row m_ID='AWA00_018' m_Text='&amp;'/><row m_ID='WEP00_006.A' m_Text='FULL'/><row m_ID='AMMO_OTHER_FULL' m_Text='OTHER FULL'/><row m_ID='AMMO' m_Text='{0} ROUNDS'/></m_SpeechTable></SpeechTable></object>"
			"<object name='Floor' at='0 -0.5 0'><BoxCollider m_Size='90 1 90'/></object>"
			"<object name='Player'><PlayerStatus/><Inventory/><CharacterController/><fp_FPSController/><fp_FPSPlayer/><Destruction/><PlayerIncomingDamage/><object name='Body'><POI enabled='false'/></object>"
				"<object name='Eyes' at='0 1.75 0' tag='MainCamera'><Camera/><fp_FPSCamera PositionOffset='0 1.75 0'/><object name='View'><Camera/></object>"
					+ inGuns + "</object>"
			"</object>" + inOthers);
		m_Player = PlayerStatus::m_Player;
		m_Bag = PlayerStatus::m_Inventory;
		m_Eyes = World::FindFirst<fp_FPSCamera>();
	}

	void				Have(Weapon inWeapon, int inClip, int inReserve)
	{
		WeaponDefs::WeaponHolder &holder = *m_Bag->GetWeapon(inWeapon);
		holder.m_Enabled = true;
		holder.m_ClipSize = holder.m_AmmoInClip = inClip;
		holder.m_AmmoCount = inReserve;
	}

	static void			Press(Key inButton, bool inIsDown = true)
	{
		ControllerManager::GetButton(inButton)->FireButtonStateChanged({ inIsDown? ETouch::Began : ETouch::Ended });
	}
	Weapon				InHand() const	{ return m_Eyes->CurrentWeapon() != nullptr? m_Eyes->CurrentWeapon()->m_WeaponID : Weapon::Error; }
	int					InClip() const										{ return m_Player->CurrentShooter()->AmmoCount(); }

	Ref<fp_FPSPlayer>	m_Player;
	Ref<Inventory>		m_Bag;
	Ref<fp_FPSCamera>	m_Eyes;
};
