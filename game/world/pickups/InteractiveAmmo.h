#pragma once
#include "game/core/time/TimedObject.h"
#include "game/weapons/inventory/WeaponDefs.h"
#include "game/world/InteractiveObject.h"

/// A box of rounds for one of the player's weapons: the one of its size that he carries
class InteractiveAmmo : public InteractiveObject
{
public:
	struct CharacterSpecific
	{
		FIELD(WeaponDefs::WeaponID, m_Weapon);
		FIELD(Ref<SceneObject>, m_Model);
		FIELD(std::string, m_WeaponTextID);
		FIELD(std::string, m_AmmoTextID);
	};

	FIELD(std::vector<CharacterSpecific>, m_CharacterSpecificObjects);
	FIELD(WeaponDefs::WeaponSize, m_WeaponSize);
	FIELD(float, m_AmmoRelativeToClipSize, 1);								///< Of what a box for that weapon holds

	bool				OnUse() override;

protected:
	void				OnCreated() override;
	void				OnFirstRun() override;
	void				HandleAmmoFull();									///< Tells him, now and then

	WeaponDefs::WeaponID m_Weapon = WeaponDefs::WeaponID::Error;
	int32_t				m_AmmoCount = 10;
	std::string			m_WeaponTextID, m_AmmoTextID;

private:
	void				SwitchOff();										///< He has nothing that it could serve

	TimedObject			m_NextAmmoFullMessage = TimedObjectPlayer();
};

/// A weapon that lies there, with some rounds
class InteractiveWeapon : public InteractiveAmmo
{
public:
	bool				OnUse() override;
};

/// The same for a weapon that is told by name, with one clip
class InteractiveWeaponSimple : public InteractiveObject
{
public:
	FIELD(WeaponDefs::WeaponID, m_Weapon);
	FIELD(std::string, m_TextID);

	bool				OnUse() override;
};
