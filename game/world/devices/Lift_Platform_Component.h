#pragma once
#include "game/script_layer/nodes/FlowAct_PlaySoundTimeManaged.h"
#include "game/script_layer/nodes/MotionNodes.h"
#include "game/script_layer/nodes/PlayerNodes.h"
#include "game/script_layer/runtime/FlowGraph.h"

/// A lift's cabin. "MESSAGE_TOGGLE" with a station as its value calls it there; it tells its doors "CLOSE_DOOR" and "OPEN_DOOR"
class Lift_Platform_Component final : public FlowGraph
{
public:
	static constexpr const char *cOpenDoor = "OPEN_DOOR", *cCloseDoor = "CLOSE_DOOR";

	FIELD(float, TransitionDuration, 0);									///< Seconds of one ride
	FIELD(float, Door_Close_Delay, 0);										///< Seconds from closing the doors to setting off
	FIELD(Res<AudioClip>, SoundStart);
	FIELD(Res<AudioClip>, LoopSound);										///< Follows the start sound
	FIELD(Res<AudioClip>, SoundStop);
	FIELD(Object, SetParentTrigger);										///< Zone for riders that physics doesn't carry
	FIELD(bool, Enabled, true);
	FIELD(ObjectList, Colliders);											///< On while it moves
	FIELD(ObjectList, NearestCollider);										///< Off while it moves; afterwards the one nearest to the player is on
	FIELD(float, DoorReach, 0);												///< Metres from its middle to its doors. Who stands nearer when it sets off...
	FIELD(float, RiderReach, 0);											///< ...is brought this near
	FIELD(float, ShakeStrengthStart, 0);
	FIELD(float, ShakeStrengthLOOP, 0);
	FIELD(float, ShakeStrengthEnd, 0);
	FIELD(ObjectList, StateLamps);											///< They take these three colours
	FIELD(Color, EnabledColor, 0, 1, 0, 1);
	FIELD(Color, MovingColor, 1, 1, 0, 1);
	FIELD(Color, DisabledColor, 1, 0, 0, 1);

	FIELD(bool, IsMoving, false);											///< From the closing of its doors to its arrival

	/// Of two equally far stations, the first. A missing one counts as 0 m away
	static SceneObject *GetFartherStation(const SceneObject &inCabin, const Object &inStation1, const Object &inStation2);

private:
	void				Wire() override;
	void				OnStationNamed(const CustomEvent &inEvent);
	void				SetLiftEnabled(bool inIsEnabled);
	void				Evaluate();
	void				Depart(const Vec3 &inDestination);
	void				PullInRiders();
	void				Arrive();
	void				ShowState();
	void				TellDoors(const char *inName);
	void				SwitchColliders(ESwitch inSwitch);
	void				SetRiderParent(const Object &inContact, SceneObject *inParent);

	FlowAct_PlaySoundTimeManaged m_StartSound{ *this }, m_LoopSound{ *this }, m_StopSound{ *this };
	FlowDelay			m_DoorClose{ *this }, m_Recheck{ *this };
	FlowForEachFrame	m_ColliderLoop{ *this };
	FlowDelay			m_LoopShake{ *this }, m_EndShake{ *this };
	FlowAct_TweenMove	m_Move{ *this };
	FlowAct_EarthQuake	m_Shake{ *this };
	Object				TargetLocation;										///< The station last asked for
	Object				Stored_Target;										///< The station last set out for
};
