// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/weapons/WeaponLoaderBase.h"
#include "engine/core/World.h"

COMPONENT(WeaponLoaderWeapon, .m_Priority = -10);
COMPONENT(WeaponLoaderGrenade, .m_Priority = -10);
COMPONENT(WeaponLoaderSimple, .m_Priority = -10);

SceneObject *WeaponLoaderBase::LoadWeapon(std::string_view, std::string_view, SceneObject &) { return { }; }
Res<AudioClip> WeaponLoaderBase::LoadAudioClip(const std::string &) { return { }; }
void WeaponLoaderBase::LoadAudioClips(fp_FPSShooter *) { }
void WeaponLoaderBase::LoadProjectile(fp_FPSShooter *) { }
void WeaponLoaderBase::LoadShell(fp_FPSShooter *) { }
void WeaponLoaderBase::OnCreated() { }
void WeaponLoaderBase::OnDisabled() { }
void WeaponLoaderBase::Load() { }

bool WeaponLoaderWeapon::IsValidWeapon() const { return { }; }

bool WeaponLoaderGrenade::IsValidWeapon() const { return { }; }

void WeaponLoaderSimple::OnCreated() { }
void WeaponLoaderSimple::OnDisabled() { }
void WeaponLoaderSimple::Load() { }
WeaponLoaderSimple::LoadResult WeaponLoaderSimple::LoadHands() { return { }; }
WeaponLoaderSimple::LoadResult WeaponLoaderSimple::LoadWeapon(WeaponDefs::WeaponID) { return { }; }
