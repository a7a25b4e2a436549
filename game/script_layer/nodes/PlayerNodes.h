#pragma once
#include "engine/core/Task.h"
#include "game/script_layer/runtime/FlowNode.h"
#include "game/weapons/inventory/WeaponDefs.h"

// None of these nodes does anything while there is no player

class FlowAct_SetHP
{
public:
	static void			Set(float inHP);
};

class FlowAct_GetHP
{
public:
	static float		Get();
};

/// Drains or raises the player's health, with an icon on the HUD. One drain runs at a time; his death ends it
class FlowAct_ChangeHPinTime
{
public:
	CLASS_ENUM(DamageType, BioHazard, Radiation)

	static void			StartHP(float inHPs, float inDuration, float inMinHP, DamageType inDamageType);	///< A negative inHPs drains
	static void			StopHP();

private:
	static Task			Drain(float inHPs, double inEndTime, float inMinHP);

	static inline TaskID m_TaskID;
};

class FlowAct_BulletTime
{
public:
	static void			Activate(float inDuration = -1);					///< Forces slow motion. -1: for as long as the ability lasts
	static void			Deactivate();
	static void			Enable();											///< The player may start it himself
	static void			Disable();											///< He may not, until the level ends
};

class FlowAct_ActivateWeapon
{
public:
	enum class EOthers : uint8_t { Keep, Deactivate };

	static void			Activate(WeaponDefs::WeaponID inID, EOthers inOthers);
	static void			Deactivate(WeaponDefs::WeaponID inID);
};

class FlowAct_DeactivateAllWeapon
{
public:
	static void			Deactivate();										///< Leaves him his bare hands
};

class FlowAct_HolsterWeapon final : public FlowNode
{
public:
	using				FlowNode::FlowNode;
	void				Holster();
	void				Unholster();										///< Refused within half a second of a change of weapons; it can be tried again

private:
	int					m_OldWeapon = -1;
};

class FlowAct_IsWeaponAvailableBySize
{
public:
	static bool			In(WeaponDefs::WeaponSize inSize);
};

class FlowAct_IsWeaponAvailableConcrete
{
public:
	static bool			In(WeaponDefs::WeaponID inID);						///< The inventory knows it, enabled or not
};

class FlowAct_EnableDisableController
{
public:
	static void			EnableMoving();
	static void			DisableMoving();
	static void			EnableLooking();
	static void			DisableLooking();
	static void			EnableButtons();
	static void			DisableButtons();
};

/// Turns the player's view towards an object
class FlowAct_TweenLookAt final : public FlowNode
{
public:
	using				FlowNode::FlowNode;
	void				In(SceneObject *inFocus, float inTime, Flow inFinished = { });	///< Nothing without a focus. A time of 0 finishes inside the call

private:
	void				Update() override;

	float				m_Time = 0, m_TotalTime = 0;
	Ref<SceneObject>	m_Focus;
	Quat				m_StartRotation;
	Flow				m_Finished;
};

/// Each input first stops whatever quake shakes the camera. A strength of 0 starts no new one
class FlowAct_EarthQuake final : public FlowNode
{
public:
	using				FlowNode::FlowNode;
	void				Shake1(float inDuration, float inStrength);
	void				Shake2(float inDuration, float inStrength);			///< Also pushes the player about
	void				Stop();

private:
	TaskID				m_TaskID;
};

class FlowAct_ForceStartBattle
{
public:
	static void			ForceStart();										///< All enemies hear the player
};
