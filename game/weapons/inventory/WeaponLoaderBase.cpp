#include "game/weapons/inventory/WeaponLoaderBase.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "game/core/Checking.h"
#include "game/player/PlayerStatus.h"
#include "game/weapons/archery/BowShooter.h"
#include "game/weapons/inventory/Inventory.h"
#include "game/weapons/shooting/fp_FPSShooter.h"
#include "game/weapons/shooting/fp_FPSWeapon.h"

COMPONENT(WeaponLoaderWeapon, .m_Priority = -10);
COMPONENT(WeaponLoaderGrenade, .m_Priority = -10);
COMPONENT(WeaponLoaderSimple, .m_Priority = -10);

using WeaponID = WeaponDefs::WeaponID;

static WeaponID FindID(Component &ioLoader)
{
	const fp_FPSWeapon *const weapon = ioLoader.GetObject().Get<fp_FPSWeapon>();
	Checking::NullCheck(weapon, "Weapon", &ioLoader);
	return weapon->m_WeaponID;
}

static SceneObject *LoadModel(WeaponID inWeapon, SceneObject &ioParent)
{
	return WeaponLoaderBase::LoadWeapon(ToName(inWeapon), ToName(PlayerStatus::CurrentCharacter), ioParent);
}

static void LoadResources(fp_FPSShooter *ioShooter)
{
	WeaponLoaderBase::LoadAudioClips(ioShooter);
	WeaponLoaderBase::LoadProjectile(ioShooter);
	WeaponLoaderBase::LoadShell(ioShooter);
}

// ---- Steps of a load

SceneObject *WeaponLoaderBase::LoadWeapon(std::string_view inWeapon, std::string_view inCharacter, SceneObject &ioParent)
{
	const Res<Template> model = Resources::Find<Template>(Text(WEAPON_PATH, WEAPON_PREFIX, WEAPON_SEPARATOR, inWeapon, WEAPON_SEPARATOR, inCharacter));
	if (!model)
	{
		Log::Error(ioParent.GetName(), ": Can't load weapon!");
		return nullptr;
	}
	SceneObject &weapon = World::Copy(*model, &ioParent);
	weapon.SetLayer(ioParent.GetLayer(), EReach::AllBelow);					// Puts the model on the layer that only the weapons' camera draws
	return &weapon;
}

template <class T> static Res<T> LoadNamed(const std::string &inPath)
{
	if (inPath.empty()) return { };
	const std::string path = WeaponLoaderBase::WEAPON_PATH + inPath;
	const Res<T> found = Resources::Find<T>(path);
	if (!found) Log::Error("Failed to load resource: ", path);
	return found;
}

Res<AudioClip> WeaponLoaderBase::LoadAudioClip(const std::string &inPath) { return LoadNamed<AudioClip>(inPath); }

void WeaponLoaderBase::LoadAudioClips(fp_FPSShooter *ioShooter)
{
	if (ioShooter == nullptr) return;
	ioShooter->SoundFire = LoadAudioClip(ioShooter->SoundFire_Resource);
	ioShooter->SoundFireLoop = LoadAudioClip(ioShooter->SoundFireLoop_Resource);
	ioShooter->SoundDryFire = LoadAudioClip(ioShooter->SoundDryFire_Resource);
	ioShooter->SoundReloadIn = LoadAudioClip(ioShooter->SoundReloadIn_Resource);
	ioShooter->SoundReload = LoadAudioClip(ioShooter->SoundReload_Resource);
	ioShooter->SoundReloadOut = LoadAudioClip(ioShooter->SoundReloadOut_Resource);
	if (BowShooter *const bow = As<BowShooter>(ioShooter)) bow->m_BowPull = LoadAudioClip(bow->m_BowPull_Resource);
}

void WeaponLoaderBase::LoadProjectile(fp_FPSShooter *ioShooter)
{
	if (ioShooter != nullptr && !ioShooter->ProjectileResource.empty()) ioShooter->ProjectileTemplate = LoadNamed<Template>(ioShooter->ProjectileResource);
}
void WeaponLoaderBase::LoadShell(fp_FPSShooter *ioShooter)
{
	if (ioShooter != nullptr && !ioShooter->ShellResource.empty()) ioShooter->ShellTemplate = LoadNamed<Template>(ioShooter->ShellResource);
}

// ---- Weapons that the player carries

void WeaponLoaderBase::OnCreated()
{
	m_WeaponID = FindID(*this);
	Load();
}

void WeaponLoaderBase::OnEnabled()
{
	if (m_LoadResult == LoadResult::DontWantLoad) m_LoadResult = LoadResult::NotLoaded;	// The player may have got the weapon since the last attempt to load it
	Load();
}

void WeaponLoaderBase::Load()
{
	if (m_LoadResult == LoadResult::Loaded) return;
	++m_LoadTries;
	if (m_LoadResult == LoadResult::Error) Log::Error(GetObject().GetName(), ": You trying to load something what previously failed...");
	m_LoadResult = LoadResult::DontWantLoad;
	if (!IsValidWeapon()) return;
	m_Weapon = LoadModel(m_WeaponID, GetObject());
	m_LoadResult = m_Weapon? LoadResult::Loaded : LoadResult::Error;
	if (!m_Weapon) return;

	fp_FPSShooter *const shooter = GetObject().Get<fp_FPSShooter>();
	LoadResources(shooter);
	// At the first try, the steps below aren't needed: the shooter's OnCreated runs later, and does them itself
	if (m_LoadTries == 1) return;
	Log::Info(GetObject().GetName(), ": Refreshing weapon animations and sounds!");
	if (shooter == nullptr) return;
	shooter->CreatePools();
	shooter->GetAnimations();
	shooter->SetupAudioSources();
	shooter->FindMarks();
}

bool WeaponLoaderWeapon::IsValidWeapon() const
{
	return PlayerStatus::m_Inventory && (m_WeaponID == PlayerStatus::m_Inventory->m_CurrentWeaponBig
		|| m_WeaponID == PlayerStatus::m_Inventory->m_CurrentWeaponSmall);
}
bool WeaponLoaderGrenade::IsValidWeapon() const { return PlayerStatus::m_Inventory && m_WeaponID == PlayerStatus::m_Inventory->m_CurrentWeaponGrenade; }

// ---- Empty hands, and weapons that are loaded even if the player doesn't carry them

void WeaponLoaderSimple::OnCreated()
{
	m_WeaponID = FindID(*this);
	Load();
}

void WeaponLoaderSimple::OnEnabled()
{
	if (m_LoadResult == LoadResult::DontWantLoad) m_LoadResult = LoadResult::NotLoaded;
	Load();
}

void WeaponLoaderSimple::Load()
{
	if (m_LoadResult == LoadResult::Loaded) return;
	if (m_LoadResult == LoadResult::Error) Log::Error("You trying to load something what previously failed...");
	m_LoadResult = m_WeaponID == WeaponID::Hands? LoadHands() : LoadWeapon(m_WeaponID);
}

WeaponLoaderSimple::LoadResult WeaponLoaderSimple::LoadHands()
{
	if (m_LoadResult == LoadResult::NotLoaded && PlayerStatus::m_Inventory && PlayerStatus::m_Inventory->FindBestWeaponUCID() > 0)
		return LoadResult::DontWantLoad;
	m_Weapon = LoadModel(WeaponID::Hands, GetObject());
	return m_Weapon? LoadResult::Loaded : LoadResult::Error;
}

WeaponLoaderSimple::LoadResult WeaponLoaderSimple::LoadWeapon(WeaponID inWeapon)
{
	m_Weapon = LoadModel(inWeapon, GetObject());
	if (m_Weapon) LoadResources(GetObject().Get<fp_FPSShooter>());
	return m_Weapon? LoadResult::Loaded : LoadResult::Error;
}
