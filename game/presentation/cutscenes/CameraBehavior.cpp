#include "game/presentation/cutscenes/CameraBehavior.h"
#include "engine/core/Log.h"
#include "game/presentation/ScreenFader.h"

COMPONENT(CameraBehavior, .m_Operations = { OPERATION(CameraBehavior, DoOneShot) });

static constexpr Color cClear{ 0, 0, 0, 0 };
static constexpr const char *cNoClip = "Invalid CLIP! == null";

void CameraBehavior::ForceStart(const Res<AnimationClip> &inClip)
{
	if (!m_THIS) return;
	if (!inClip) return Log::Error(cNoClip);
	m_THIS->m_AnimationClip = inClip;
	m_THIS->SetEnabled(true);
}

void CameraBehavior::ForceStop()
{
	if (m_THIS) m_THIS->SetEnabled(false);
}

void CameraBehavior::OnCreated()
{
	m_Animation = &GetObject().GetOrAdd<Animation>();
	m_Animation->m_PlaysWhenEnabled = false;
	m_THIS = this;
}

void CameraBehavior::OnEnabled()
{
	m_FieldOfView = m_Camera->m_FieldOfView;
	m_CameraProfile->ActivateProfile();
	m_TimeProfile->ActivateProfile();
	StartTask(this, WatchForEnd(++m_TaskID));
	if (!m_AnimationClip) return Log::Error(cNoClip);

	Log::Info("Cut-scene ", m_AnimationClip->GetPath());
	m_State = &m_Animation->AddClip(m_AnimationClip);
	m_Animation->Play(m_State->m_Name);
	m_Flight = CameraFlight(*m_AnimationClip);
	if (!m_Flight.GetProblem().empty()) Log::Error(GetPath(), ": ", m_Flight.GetProblem());
	m_Flight.Place(GetObject(), 0);
}

void CameraBehavior::OnLate()
{
	if (m_State && m_State->m_IsEnabled) m_Flight.Place(GetObject(), float(m_State->m_Time));
	if (std::exchange(m_OldScreenColor, m_ScreenColor) != m_ScreenColor) ScreenFader::FadeOutToColor(m_ScreenColor, 0);
}

void CameraBehavior::OnDisabled()
{
	++m_TaskID;
	if (!m_Animation || !m_CameraProfile || !m_TimeProfile) return;
	m_Animation->Stop();
	if (m_State) m_Animation->RemoveClip(std::string(m_State->m_Name));
	if (!GetObject().IsActive()) return;									// When the level ends, its camera profile and its time profile end, too
	m_CameraProfile->DeactivateProfile();
	m_TimeProfile->DeactivateProfile();

	// The next clip starts from the same values as this one did
	m_Camera->m_FieldOfView = m_FieldOfView;
	m_TimeProfile->m_RequestedWorldTimeShift = m_TimeProfile->m_RequestedPlayerTimeShift = 1;
	m_ScreenColor = cClear;
	StartTask(this, ClearScreen());
}

Task CameraBehavior::WatchForEnd(int inTaskID)
{
	do co_await NextFrame(); while (inTaskID == m_TaskID && m_Animation->IsPlaying());
	if (inTaskID == m_TaskID) SetEnabled(false);
	if (!IsEnabled()) OnAnimationFinished.Raise();							// If another cut-scene has begun meanwhile, only its end is reported
}

/// Removes the cut-scene's colour from the screen once the player's cameras draw again
Task CameraBehavior::ClearScreen()
{
	do co_await NextFrame(); while (m_Camera->IsEnabled() && !IsEnabled());
	if (IsEnabled()) co_return;
	const Color shown = std::exchange(m_OldScreenColor, cClear);
	if (shown != cClear && ScreenFader::GetTargetColor() == shown && !ScreenFader::IsFading()) ScreenFader::FadeOutToColor(cClear, 0);
}
