#pragma once
#include "engine/animation/Animation.h"
#include "game/core/components/OneShotBehaviour.h"
#include "game/core/time/TimeBaseProfile.h"
#include "game/presentation/CameraProfileBase.h"
#include "game/presentation/cutscenes/CameraFlight.h"

/// The level's cut-scene camera. Enabled, it plays its clip in place of the player's view and controls; at the clip's end it disables itself
class CameraBehavior final : public OneShotBehaviour
{
public:
	FIELD(Ref<Camera>, m_Camera);
	FIELD(Res<AnimationClip>, m_AnimationClip);
	FIELD(Ref<CameraCutScene>, m_CameraProfile);
	FIELD(Ref<CutSceneTimeProfile>, m_TimeProfile);
	FIELD(Color, m_ScreenColor, 0, 0, 0, 0);								///< Covers the screen. Clips write it to fade

	static inline Event<void ()> OnAnimationFinished;						///< Also after ForceStop, a frame later

	static void			ForceStart(const Res<AnimationClip> &inClip);		///< A running cut-scene goes on instead
	static void			ForceStop();
	static bool			Exists()											{ return bool(m_THIS); }
	static bool			IsPlaying()											{ return m_THIS && m_THIS->IsLive(); }
	void				DoOneShot() override								{ SetEnabled(true); }

private:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnLate() override;
	void				OnDisabled() override;
	void				OnDestroyed() override								{ if (m_THIS == this) m_THIS = nullptr; }
	Task				WatchForEnd(int inTaskID);
	Task				ClearScreen();

	STATIC_FIELD(Ref<CameraBehavior>, m_THIS);

	Ref<Animation>		m_Animation;
	Ref<AnimationState>	m_State;											///< Of the running clip
	CameraFlight		m_Flight;
	Color				m_OldScreenColor{ 0, 0, 0, 0 };
	float				m_FieldOfView = 0;									///< Before the clip wrote it
	int					m_TaskID = 0;
};
