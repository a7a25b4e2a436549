#pragma once
#include "engine/sound/AudioSource.h"
#include "game/perception/IBrain.h"
#include "game/player/controls/ControllerManager.h"
#include "game/player/rig/fp_Timer.h"
#include "game/weapons/inventory/WeaponDefs.h"
#include <array>

class fp_Component;
class fp_FPSCamera;
class fp_FPSController;
class fp_FPSShooter;
class fp_FPSWeapon;
class PlayerIncomingDamage;

/// Carries out what the controls ask for: walking, crouching, firing, reloading, changing
/// weapons. Other classes can press his buttons, too. Weapons are named by their slots; 0 is none
class fp_FPSPlayer : public Component, public IBrain
{
public:
	FIELD(Ref<SceneObject>, m_LyingHead);									///< Active while he is dead: keeps enemies' legs out of his eyes
	FIELD(Ref<AudioSource>, m_StepSound);									///< Null: his steps are silent
	FIELD(std::vector<Res<AudioClip>>, m_StepClips);					///< One is played at random for each step. If empty, the source's own clip is played

	// ---- The buttons
	void				FireButtonDown();
	void				FireButtonUp();
	void				ReloadButtonDown();
	void				StopFire();
	void				FireOnce(WeaponDefs::WeaponID inWeapon);			///< Does nothing if he has changed to another weapon since
	bool				WantToFire() const									{ return m_WantToFire; }
	void				SetWantToFire(bool inWants);

	// ---- Weapons
	/// Returns false when he doesn't have the weapon, or when he is reloading or has just changed weapons and inForce is false
	bool				SetWeapon(int inWeapon, bool inForce);
	bool				IsDrawing() const;									///< True while a weapon comes up, unless it acts at once, like grenades
	void				SetNextWeapon();									///< Skips explosives
	void				SetPrevWeapon();
	bool				WeaponAvailable(int inWeapon) const;
	void				SetAllWeaponUnavailable(bool inSwitchWeapon);
	void				SetWeaponAvailable(int inWeapon, bool inIsAvailable);
	void				SetWeaponAvailable(const WeaponDefs::WeaponHolder &inWeapon);	///< Takes over everything that the inventory knows of the weapon
	void				ForceSetAmmo(int inWeapon, int inActAmmo);			///< Sets the rounds in its clip
	int					GetAmmoBoxSizeForWeapon(int inUCID) const;
	void				Reload(int inAmount);
	fp_FPSWeapon *		CurrentWeapon() const;
	int					CurrentWeaponID() const;
	int					GetWeaponToResume() const;							///< The one in hand, but no grenade: he would throw it at once
	fp_FPSShooter *		CurrentShooter() const;
	float				GetCrouchDepth() const;								///< Metres by which his chest is lower than when he stands
	int					WeaponCount() const;
	bool				IsReloading() const									{ return m_IsReloading; }	///< Also true while he changes weapons
	void				SetIsReloading(bool inIsReloading);
	void				FreeHands();									///< Ends a reload or a change, and then does what the player has asked for meanwhile

	// ---- States of body, eyes, weapon and shooter together
	void				SetState(std::string_view inState, bool inIsEnabled);
	void				AllowState(std::string_view inState, bool inIsAllowed);
	void				ResetState();
	void				ReenableWeaponStatesIn(float inSeconds);			///< Brings back the states of the weapon that firing has ended

	bool				LockCursor() const									{ return m_LockCursor; }
	void				SetLockCursor(bool inLock);							///< Switch it off for menus: then nothing fires
	void				OnDeath();
	void				Revive();

	// ---- IBrain
	int32_t				GetID() const override								{ return m_BrainID; }
	void				SetID(int32_t inID) override						{ m_BrainID = inID; }
	SceneObject *		GetRootTransform() const override					{ return &GetObject(); }
	SceneObject *		GetChestTransform() const override					{ return m_ChestTransform.Get(); }
	SceneObject *		GetHeadTransform() const override					{ return m_HeadTransform.Get(); }
	float				GetHP() const override;
	float				GetMaxHP() const override;
	void				SetHP(float inHP);
	bool				IsActive() const override							{ return GetHP() > 0; }
	void				Notify(IBrain &, IBrainEventType) override			{ }

	Ref<fp_FPSCamera>	Camera;
	Ref<fp_FPSController> Controller;

private:
	bool				CanSwitchByHand() const;
	bool				StepWeapon(int inStep, bool inForce);				///< Returns false when there is no other weapon to take
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnFrame() override;
	void				OnDisabled() override;

	void				OnMove(const ControllerManager::DoubleAxisInfo &inDoubleAxis);
	void				OnFire(const ControllerManager::ButtonStateInfo &inState);
	void				OnReload(const ControllerManager::ButtonStateInfo &inState);
	void				OnAim(const ControllerManager::ButtonStateInfo &inState);
	void				OnSwitchWeapon(const ControllerManager::ButtonStateInfo &inState);
	void				InputWalk();
	void				InputCrouch();
	void				InputFire();
	void				InputSetWeapon();
	void				InputReload();
	void				HandleStepSound();
	void				HandleWeaponAndReload();							///< Reloads an empty weapon, or changes to the best other one
	void				OnFinishedReloading();
	void				EndReloading();
	void				PutWeaponAway();
	void				StopAiming();
	void				ReenableWeaponStates();
	void				LetShootAgain();
	SceneObject *		GetWeaponObject(int inWeapon) const;
	fp_FPSShooter *		GetShooter(int inWeapon) const;
	std::array<fp_Component *, 4> GetRig() const;							///< Some can be null
	void				EnableDeathPOIs(bool inEnable);						///< Points of interest at his dead body, around which enemies gather
	void				LinkChest();
	Ref<SceneObject>	CreateTransform(std::string_view inName, float inOffset);

	bool				m_LockCursor = true;
	fp_Timer			m_ReenableWeaponStatesTimer, m_SwitchLockTimer;
	fp_Timer			m_AutomaticReload;									///< While it runs, nothing fires
	std::vector<Ref<SceneObject>> m_AvailableWeapons;
	float				m_TravaledDist = 0;									///< Metres since the last step
	bool				m_WantToFire = false, m_HoldsCrouch = false;
	float				m_MoveVert = 0, m_MoveHori = 0;
	double				m_ReloadTimeStamp = 0;
	Ref<SceneObject>	m_ChestTransform, m_HeadTransform;
	bool				m_IsReloading = false;
	bool				m_WantsReload = false;								///< He reloads as soon as the new weapon is in hand
	Ref<fp_FPSShooter>	m_ReloadingShooter;									///< The shooter that is being reloaded; not always the current one
	int					m_WeaponWhileDeath = -1;
	int32_t				m_BrainID = 0;
	Ref<PlayerIncomingDamage> m_PlayerIncomingDamage;
};
