#include "game/progression/modes/BioHazardSelector.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/World.h"
#include "game/enemies/body/Human.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include "game/weapons/damage/Destruction.h"

COMPONENT(BioHazardSelector);

using ResourceNames = BioHazardResourceContainer::ResourceNames;

// ---- Preparing

void BioHazardSelector::OnCreated()
{
	m_ResourceContainer = &GetObject().Need<BioHazardResourceContainer>();
	m_ResourceContainer->Initialize();
	m_WavesCount = m_ResourceContainer->GetWaveCount();
	if (m_WavesCount == 0) return Log::Error(GetPath(), ": there are no waves for this length");
	m_SetUpTask.Start(this, SetUpWave());
}

Task BioHazardSelector::WaitForLoadingFinished()
{
	while (!m_ResourceContainer->IsWaveLoaded()) co_await NextFrame();
}

Task BioHazardSelector::SetUpWave()
{
	co_await m_ResourceContainer->SetupWave(m_CurrentWaveIndex);
	co_await PrepareEnemies();
	ReportQueue();
}

Task BioHazardSelector::SetUpNextWave()
{
	co_await SetUpWave();
	OnWaveLoaded.Raise(m_CurrentWaveIndex + 1, m_WavesCount);
}

static SceneObject &PrepareEnemy(const Template &inTemplate, float inHPMultiplier)
{
	static constexpr Vec3 cOutOfSight{ 0, 5000, 0 };
	SceneObject &enemy = World::Copy(inTemplate, cOutOfSight);
	for (Destruction *part : enemy.GetAllBelow<Destruction>()) part->SetIncommingDamageMultiplier(1 / inHPMultiplier);
	enemy.SetActive(false);
	return enemy;
}

Task BioHazardSelector::PrepareEnemies()
{
	Wave &wave = m_ResourceContainer->GetCurrentWave();
	for (const BioHazardResourceContainer::Group &group : wave.m_GroupList)
		for (int i = 0; i < group.m_Count && !group.m_ResourceNames.empty(); ++i)
		{
			const ResourceNames name = group.m_ResourceNames[i % group.m_ResourceNames.size()];
			if (!wave.Templates[name]) continue;							// The container has logged the missing template
			const int liveCount = std::min(i == 0? group.m_EntryCount + 1 : group.m_MaxAtOnce, wave.m_MaxAtOnceLimit);
			wave.ObjectQueue.push_back({ liveCount, &PrepareEnemy(*wave.Templates[name], wave.m_HPMultiplier), group.m_SpawnFarAway, name });
			co_await Seconds(0.2);
		}
}

void BioHazardSelector::ReportQueue()
{
	const Wave &wave = m_ResourceContainer->GetCurrentWave();
	OnWaveQueueChanged.Raise(m_CurrentWaveIndex, m_WavesCount, int(wave.ObjectQueue.size()), wave.ObjectQueueSize);
}

// ---- A wave

void BioHazardSelector::Begin(bool inWantRepeat)
{
	if (m_CurrentWaveIndex >= m_WavesCount) return;
	m_WantToRun = true;
	StartTask(this, RunWave(inWantRepeat));
}

Task BioHazardSelector::RunWave(bool inWantRepeat)
{
	// Waits until the wave is prepared, since a queue that is still empty would count as a finished wave
	co_await m_SetUpTask;
	BioHazardResourceContainer &waves = *m_ResourceContainer;
	const int money = waves.GetAllMoneyRewards(true) - waves.GetAllMoneyRewards(false);
	const int gold = waves.GetAllGoldRewards(true) - waves.GetAllGoldRewards(false);
	OnWaveStarted.Raise(m_CurrentWaveIndex + 1, m_WavesCount);
	co_await SpawnUntilOver();
	OnWaveFinished.Raise(m_CurrentWaveIndex + 1, m_WavesCount, money, gold);
	waves.MarkCurrentWavePaid();

	++m_CurrentWaveIndex;
	if (m_CurrentWaveIndex == m_WavesCount && inWantRepeat)
	{
		waves.IncreaseCapacityBy(1);
		m_CurrentWaveIndex = 0;
	}
	if (m_CurrentWaveIndex < m_WavesCount) m_SetUpTask.Start(this, SetUpNextWave());
}

Task BioHazardSelector::SpawnUntilOver()
{
	std::deque<ObjectHolder> &queue = m_ResourceContainer->GetCurrentWave().ObjectQueue;
	while (m_WantToRun && (!queue.empty() || GetLiveCount() > 0))
	{
		const bool isDue = !queue.empty() && GetLiveCount() < queue.front().m_LiveCount;
		EmitterRespawnerBase *const emitter = isDue? ChooseEmitter(queue.front()) : nullptr;
		if (emitter == nullptr)
		{
			co_await Seconds(0.5);
			continue;
		}
		const ObjectHolder enemy = queue.front();
		queue.pop_front();
		emitter->SpawnObject(enemy.m_Object.Get());
		if (enemy.m_ResourceName == ResourceNames::Z03A_Scripted) enemy.m_Object->Need<Human>().ForceMovementStyleToSlow();
		co_await Seconds(m_DelayBetweenSpawns);
		ReportQueue();
	}
}

static bool CanStartIn(const SceneObject &inEnemy, HumanDefs::HumanState inState)
{
	const Human *const body = inEnemy.Get<Human>();
	if (body == nullptr)
	{
		Log::Error("Object to spawn is not Human!");
		return false;
	}
	return inState == HumanDefs::HumanState::Prone? body->CanProne() : body->CanStand();
}

EmitterRespawnerBase *BioHazardSelector::ChooseEmitter(const ObjectHolder &inEnemy)
{
	EmitterRespawnerBase *farthest = nullptr;
	float most = -1;
	m_UsableEmitters.clear();
	for (const Ref<EmitterRespawnerBase> &emitter : m_Emitters)
	{
		float distance2;
		if (!emitter->CanEmit(PlayerStatus::m_Player->GetObject(), distance2) || !CanStartIn(*inEnemy.m_Object, emitter->m_StateAfterSpawn)) continue;
		m_UsableEmitters.push_back(emitter.Get());
		if (distance2 <= most) continue;
		most = distance2;
		farthest = emitter.Get();
	}
	return inEnemy.m_SpawnFarAway || m_UsableEmitters.empty()? farthest : Random::Pick(m_UsableEmitters);
}

int BioHazardSelector::GetLiveCount() const
{
	int count = 0;
	for (const Ref<EmitterRespawnerBase> &emitter : m_Emitters) count += emitter->GetActiveEmittedObjectCount();
	return count;
}
