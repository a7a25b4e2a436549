#include "game/world/stations/Station.h"
#include "engine/sound/AudioSource.h"
#include "game/core/Checking.h"
#include "game/core/Physics.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include "game/world/Wiring.h"

static constexpr float cColorChangeTime = 1;

void Station::OnCreated()
{
	Checking::NullCheck(m_FXRenderer, "m_FXRenderer", this);
	Checking::NullCheck(m_Particles, "m_Particles", this);
	m_Particles->m_PlaysWhenEnabled = false;
	m_Particles->Stop();
	HideOwnRenderer(*this);
}

void Station::SetFXMaterialColor(const Color &inColor)
{
	m_Tweener.Stop();
	m_Tweener = TintTo(*m_FXRenderer, inColor, cColorChangeTime, { .m_Ease = EEase::InOutSine });
}

void Station::PlaySound(const Res<AudioClip> &inClip) const
{
	AudioSource::PlayAt(inClip, GetObject().GetPosition());
}

bool Station::IsLivingPlayer(const Contact &inContact)
{
	return Physics::IsOn(Physics::LayerMask::Player, inContact.GetOther()) && PlayerStatus::m_Player && PlayerStatus::m_Player->IsActive();
}
