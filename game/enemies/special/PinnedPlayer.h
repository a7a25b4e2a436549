#pragma once
#include "engine/picture/Camera.h"
#include "engine/picture/Light.h"
#include "engine/tween/Tween.h"
#include "game/world/minigames/BossMiniGame.h"

class fp_FPSPlayer;

/// An enemy's hold on the player whom it has knocked down: it has his controls, weapon, view and time, and moves his eyes.
/// It sits on that enemy and gives all of it back when the enemy vanishes or the player is revived
class PinnedPlayer : public Component
{
public:
	FIELD(float, m_FieldOfView, 90);					///< While he dodges
	FIELD(float, m_LyingHeight, 0.45f);					///< Of his eyes
	FIELD(Ref<Light>, m_FillLight);						///< Shines while he is held: seen from below, the enemy is against the lamps

	bool				Take(fp_FPSPlayer &inPlayer, SceneObject &inFocus);	///< He falls and turns to the focus. False when another enemy has him
	void				Release();											///< At once, from whatever stage
	bool				IsHeld() const										{ return m_Holder == this && m_Player; }

	void				BeginFight();										///< Slow motion and a wide view
	void				EndFight();
	Task				GetUp();
	void				StartLooking();										///< At the focus
	void				StopLooking();										///< The view stays as it is: dodges and shakes begin from there
	void				ShakeCamera();
	void				EvadeCamera(const BossMiniGame::AttackMove &inAttackMove, float inTime);	///< inTime is in real seconds, as below
	void				RecoverCamera(float inTime);

	STATIC_FIELD(Ref<PinnedPlayer>, m_Holder);

private:
	void				OnDisabled() override								{ Release(); }
	void				ShakeCameraAndLower();
	Tween				Shake(const Vec3 &inFrom, float inSinking, float inAmplitude);
	void				SetCameraFov(float inFov);
	Task				HandleLookingAt();
	void				RestoreView();

	Ref<fp_FPSPlayer>	m_Player;
	Ref<SceneObject>	m_Eyes, m_Focus;
	int					m_OldWeapon = 0;
	float				m_OldFov = 0;
	Vec3				m_StandingPosition;				///< Of the eyes, in the body's space, as the next two
	Vec3				m_CameraPosition, m_CameraRotation;
	Tween				m_CameraTweener, m_FovTweener;
	TaskID				m_LookAtTaskID;
	bool				m_IsFighting = false;
};
