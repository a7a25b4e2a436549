#include "game/weapons/paralyzer/ParalyzerBullet.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/World.h"
#include "game/core/saves/MissionStatistic.h"
#include "game/core/time/TimeManager.h"
#include "game/perception/GroupManager.h"
#include "game/player/AugmentationData.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include "game/weapons/paralyzer/ParalyzerShooter.h"

COMPONENT(ParalyzerBullet);
COMPONENT(ElectricJumper);

static constexpr float cLessLikely = 0.5f;									// Factor on the probability of each further jump to another enemy
static constexpr float cJumperStays = 1;
// Seconds. The last arcs end at about the time when a stunned zombie can fight again
static constexpr Vec2 cCrackles{ 1.4f, 1.4f }, cOneArc{ 0.4f, 0.8f };
static constexpr float cNextArc = 0.12f;

static void PlayCrackle(const std::vector<Res<AudioClip>> &inSounds, const Vec3 &inPosition)
{
	if (inSounds.empty()) return;
	if (AudioSource *const sound = AudioSource::PlayAt(Random::Pick(inSounds), inPosition)) TimeManager::RegisterPlayerObject(*sound, false);
}

void ParalyzerBullet::HandleHit(const Vec3 &inDirection, const RayHit &inHit)
{
	fp_Bullet::HandleHit(inDirection, inHit);
	SceneObject &struck = inHit.m_Collider->GetObject();
	if (CanCrackle(struck))
	{
		CreateElectricEffect(m_RenderInfo, m_AcrParameters, m_HitSounds, struck);
		CreateJumper(m_RenderInfo, m_AcrParameters, m_HitSounds, struck, PlayerStatus::m_Augmentations? PlayerStatus::m_Augmentations->ParalyzerMultiHit : 0, 0,
			Damage);
	}
	else PlayCrackle(m_HitSounds, inHit.m_Point);							// The level itself gets no arcs
	ParalyzerShooter::OnParalyzerBulletHit();
}

bool ParalyzerBullet::CanCrackle(const SceneObject &inStruck) { return !Physics::IsOn(Physics::LayerMask::AllStaticObjects, inStruck); }

ElectricEffectArea &ParalyzerBullet::CreateElectricEffect(const ElectricArc::RendererInfo &inRenderInfo, const ElectricArc::ArcParameters &inArcParameters,
	const Clips &inHitSounds, SceneObject &ioTarget)
{
	ElectricEffectArea &effect = ioTarget.Add<ElectricEffectArea>();
	effect.m_RenderInfo = inRenderInfo;
	effect.m_AcrParameters = inArcParameters;
	effect.m_EffectDuration = cCrackles;
	effect.m_OneArcDuration = cOneArc;
	effect.m_CreateNewAfter = cNextArc;
	// The effect is destroyed after its last arc. Otherwise, a figure that is hit often would collect such effects
	World::Destroy(effect, effect.m_EffectDuration.y + effect.m_OneArcDuration.y);
	PlayCrackle(inHitSounds, ioTarget.GetPosition());
	return effect;
}

void ParalyzerBullet::CreateJumper(const ElectricArc::RendererInfo &inRenderInfo, const ElectricArc::ArcParameters &inArcParameters, const Clips &inHitSounds,
	SceneObject &ioTarget, float inProbability, int inJumpCount, float inDamage)
{
	if (Random::Float() >= inProbability) return;
	ElectricJumper &jumper = ioTarget.Add<ElectricJumper>();
	jumper.m_RenderInfo = inRenderInfo;
	jumper.m_AcrParameters = inArcParameters;
	jumper.m_HitSounds = inHitSounds;
	jumper.m_JumpCount = inJumpCount + 1;
	jumper.m_NextJumpProbability = inProbability * cLessLikely;
	jumper.m_Damage = inDamage;
}

// ---- Jumping from one enemy to the next

void ElectricJumper::OnFirstRun() { StartTask(this, Jump()); }
void ElectricJumper::OnDisabled() { World::Destroy(*this); }

Task ElectricJumper::Jump()
{
	co_await Seconds(Random::Range(m_DelayBeforeJump.x, m_DelayBeforeJump.y));
	SceneObject *const next = FindNext();
	World::Destroy(*this, next != nullptr? cJumperStays : 0);
	if (next == nullptr) co_return;

	ParalyzerBullet::CreateElectricEffect(m_RenderInfo, m_AcrParameters, m_HitSounds, *next);
	ParalyzerBullet::CreateJumper(m_RenderInfo, m_AcrParameters, m_HitSounds, *next, m_NextJumpProbability, m_JumpCount, m_Damage);
	if (PlayerStatus::m_MissionStatistic) ++PlayerStatus::m_MissionStatistic->m_Shooting.ShotsFired;
	const Destruction::HitInfo info(PlayerStatus::m_Player? &PlayerStatus::m_Player->GetObject() : nullptr, &GetObject(), next->GetPosition(), -cUp, cUp);
	Destruction::DoDamage(*next, m_Damage, Destruction::DamageType::Electric, &info);
}

/// Returns the chest of the nearest living enemy in reach, apart from the enemy that has this component. Null if there is none
SceneObject *ElectricJumper::FindNext() const
{
	GroupManager::AgentsInRange agents;
	GroupManager::GetAgentsInRange(GetObject().GetPosition(), m_JumpRange, GroupManager::Side::Enemy, agents);
	std::erase_if(agents, [this](const GroupManager::AiBrainInfoDist &inAgent)
	{
		const IBrain &brain = *inAgent.m_AiBrain;
		return brain.GetHP() <= 0 || brain.GetChestTransform() == nullptr || GetObject().IsBelow(*brain.GetRootTransform());
	});
	const auto nearest = std::min_element(agents.begin(), agents.end(), &GroupManager::IsNearer);
	return nearest != agents.end()? nearest->m_AiBrain->GetChestTransform() : nullptr;
}
