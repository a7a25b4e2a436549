#include "game/weapons/archery/BowShooter.h"
#include "engine/core/Clock.h"
#include "game/core/Common.h"
#include "game/core/time/Ramp.h"
#include "game/core/time/TimeManager.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include "game/weapons/shooting/fp_Bullet.h"

COMPONENT(BowShooter, .m_Priority = -4);

static const MaterialValue cTransparency("_Transparency");
static constexpr float cLeastDraw = 0.7f;
static constexpr double cZoomsAfter = 1.5;									// Seconds at full draw after which the view zooms in
static constexpr float cSoftRelease = 0.1f;									// Seconds in which the drawn bow blends into the animation of the shot
static constexpr float cStringStays = 0.5f, cStringFade = 0.3f, cFaded = 0.5f;

void BowShooter::OnEnabled()
{
	FindString();
	ArcheryShooter::OnEnabled();
}

void BowShooter::OnBulletPrepared(fp_Bullet &ioBullet) { ioBullet.Damage = (BulletDamage() > 0? BulletDamage() : ioBullet.Damage) * m_LastPowerMul; }

// ---- The bow's states

Task BowShooter::Act()
{
	m_BowState = BowState::Empty;
	if (!Load()) ShowEndOf(m_AnimationShoot.Get());
	for (;; co_await NextFrame()) Step();
}

void BowShooter::Step()
{
	const bool isReady = m_BowState > BowState::Reloading && m_BowState < BowState::Releasing;
	if (isReady && m_AmmoCount == 0) LetGo();								// Lets go of the string if something has taken the player's arrows away
	switch (m_BowState)
	{
	case BowState::Empty:				if (Load()) Nock(); break;
	case BowState::Reloading:			if (!m_IsReloading && HasEnded(m_AnimationReloadIn.Get())) m_BowState = BowState::Reloaded; break;
	case BowState::Reloaded:			if (m_WantToShoot) Draw(); break;
	case BowState::Pulling:
		if (GetDraw() <= cLeastDraw) break;
		m_BowState = BowState::PreparedLow;
		TellZoom(true);
		break;
	case BowState::PreparedLow:
		if (const float power = GetDraw(); !m_WantToShoot) Release(power);
		else if (power >= 1)
		{
			m_BowState = BowState::PreparedMax;
			m_PreparedMaxZoomedTime = TimedObjectPlayer(cZoomsAfter);
		}
		break;
	case BowState::PreparedMax:
		if (!m_WantToShoot) Release(1);
		else if (m_PreparedMaxZoomedTime < Clock::Now())
		{
			m_BowState = BowState::PreparedMaxZoomed;
			m_Owner->SetState("Zoom", true);
		}
		break;
	case BowState::PreparedMaxZoomed:	if (!m_WantToShoot) Release(1); break;
	case BowState::Releasing:			if (IsOverShot()) m_BowState = BowState::Empty; break;
	}
}

void BowShooter::Nock()
{
	m_BowState = BowState::Reloading;
	Play(m_AnimationReloadIn.Get());
	PreventFiringDuring(m_AnimationReloadIn.Get());
}

void BowShooter::Draw()
{
	m_BowState = BowState::Pulling;
	Play(m_AnimationReloadOut.Get());
	PlaySound(m_BowPull);
	if (m_MaterialIndex >= 0) m_BowStringTaskID.Start(this, FadeStringIn());
}

float BowShooter::GetDraw() const { return HasEnded(m_AnimationReloadOut.Get())? 1 : m_AnimationReloadOut->GetNormalizedTime(); }

void BowShooter::Release(float inPower)
{
	m_LastPowerMul = inPower;
	if (!Shoot()) return;
	// The animation of the shot begins with a fully drawn bow, but this bow may be drawn less
	if (m_AnimationShoot) m_AnimationObject->TakeOver(m_AnimationShoot->m_Name, cSoftRelease);
	m_BowState = BowState::Releasing;
	StopAiming();
	if (m_MaterialIndex >= 0) m_BowStringTaskID.Start(this, FadeStringOut());
}

void BowShooter::LetGo()
{
	if (m_BowState >= BowState::PreparedLow && m_BowState < BowState::Releasing) StopAiming();
	if (m_BowState >= BowState::Pulling && m_AnimationShoot) RestAtEndOf(*m_AnimationShoot);
	m_BowState = BowState::Empty;
	m_BowStringTaskID.Stop();
	ShowString(m_OriginalMaterial);
}

// ---- The bow's string

static bool IsString(std::string ioPath)
{
	std::ranges::transform(ioPath, ioPath.begin(), [](unsigned char inLetter) { return char(std::tolower(inLetter)); });
	return ioPath.find("string") != ioPath.npos;
}

void BowShooter::FindString()
{
	if (m_Renderer) return;
	SceneObject *const body = Common::FindObjectIn(GetObject(), "bow_body", false, false);
	m_Renderer = body != nullptr? body->GetBelow<SkinnedRenderer>(EInactive::Include) : nullptr;
	m_MaterialIndex = -1;
	for (int i = 0; m_Renderer && i < int(m_Renderer->m_Materials.size()) && m_MaterialIndex < 0; ++i)
	{
		const Res<Material> &material = m_Renderer->GetMaterial(i);
		if (!material || !IsString(material->GetPath())) continue;
		m_MaterialIndex = i;
		m_OriginalMaterial = material;
		m_TransparentMaterial = new Material(*material);
		m_TransparentMaterial->m_Blend = EBlend::Alpha;
		m_TransparentMaterial->SetNumber(cTransparency, 1);
	}
}

void BowShooter::ShowString(const Res<Material> &inMaterial) { if (m_Renderer && m_MaterialIndex >= 0) m_Renderer->SetMaterial(inMaterial, m_MaterialIndex); }

Task BowShooter::FadeStringIn()
{
	m_TransparentMaterial->SetNumber(cTransparency, 1);
	co_await TimeManager::WaitForSecondsPlayerCompensated(cStringStays);
	ShowString(m_TransparentMaterial);
	co_await Ramp(cStringFade, [this](float inPart) { m_TransparentMaterial->SetNumber(cTransparency, Lerp(1.0f, cFaded, inPart)); });
}

Task BowShooter::FadeStringOut()
{
	co_await Ramp(cStringFade, [this](float inPart) { m_TransparentMaterial->SetNumber(cTransparency, Lerp(cFaded, 1.0f, inPart)); });
	ShowString(m_OriginalMaterial);
}
