#include "tests/support/ZombieArena.h"
#include "game/perception/HearManager.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"

void ZombieArena::Arena(const std::string &inObjects)
{
	Scene(Text(R"(<use template="Kit/Level"/><use template="Player/Player"><Destruction m_MaxHP=")", cPlayerHealth, R"("/></use>
		<object name="Floor" layer="AIGround" at="0 -0.5 0"><BoxCollider m_Size="60 1 60"/></object>)", inObjects));
	Run(0.24);
}

std::string ZombieArena::Zombie(std::string_view inAttributes, std::string_view inInside)
{
	static constexpr std::pair<const char *, const char *> cOwn[] =
	{
		{ "name", "Z" }, { "turn", "0 180 0" }, { "jumpChance", "0" }, { "diveChance", "0" },
		{ "health", "150" }, { "headHealth", "50" }, { "armHealth", "55" }, { "headShare", "2" }, { "trunkShare", "1" }, { "damage", "12" },
		{ "slow", "1.1" }, { "fast", "2.8" }, { "turning", "7" }, { "runsFrom", "10" }
	};
	std::string attributes(inAttributes);
	for (const auto &[name, value] : cOwn)
		if (attributes.find(Text(name, "=")) == std::string::npos) attributes += Text(" ", name, "=\"", value, "\"");
	return Text(R"(<use template="Enemies/Humanoid" )", attributes, ">", inInside, "</use>");
}

std::string ZombieArena::Wall(std::string_view inAt, std::string_view inSize)
{
	return Text(R"(<object name="Wall" layer="AIObstacle" at=")", inAt, R"("><BoxCollider m_Size=")", inSize, R"("/></object>)");
}

SceneObject &ZombieArena::Player() { return PlayerStatus::m_Player->GetObject(); }

float ZombieArena::GetDamageTaken() { return cPlayerHealth - Player().Need<Destruction>().ActualHP(); }

SceneObject &ZombieArena::Find(std::string_view inName) { return *Ref<SceneObject>(World::Find(inName)); }

void ZombieArena::MakeNoise() { HearManager::OnSoundCreated(*PlayerStatus::m_Player); }

void ZombieArena::Hit(SceneObject &ioZombie, std::string_view inPart, float inDamage, DamageType inType)
{
	SceneObject &part = *Ref<SceneObject>(ioZombie.FindBelow(inPart));
	const Vec3 direction = (ioZombie.GetPosition() - Player().GetPosition()).GetNormalized();
	const Destruction::HitInfo hit(&Player(), &part, part.GetPosition(), direction, -direction);
	Destruction &health = part.Need<Destruction>();
	health.DoDamage(inDamage / health.IncommingDamageMultiplier(), inType, &hit);
}
