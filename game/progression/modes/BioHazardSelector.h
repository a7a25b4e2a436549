#pragma once
#include "engine/core/Event.h"
#include "game/enemies/spawning/EmitterRespawnerBase.h"
#include "game/progression/modes/BioHazardResourceContainer.h"

/// The spawner of the bio-hazard mode. It makes all enemies of a wave beforehand, spread over many frames, and lets them in one by one
class BioHazardSelector : public Component
{
public:
	FIELD(float, m_DelayBetweenSpawns, 1);									///< Seconds
	FIELD(std::vector<Ref<EmitterRespawnerBase>>, m_Emitters);

	// ---- Waves count from 1, but for the queue's event, where they count from 0
	Event<void (int inCurrentWave, int inWaveCount)> OnWaveStarted;
	Event<void (int inCurrentWave, int inWaveCount, int inMoneyReward, int inGoldBarReward)> OnWaveFinished;
	Event<void (int inCurrentWave, int inWaveCount)> OnWaveLoaded;			///< Not for the first wave
	Event<void (int inCurrentWave, int inWaveCount, int inCount, int inSize)> OnWaveQueueChanged;

	void				Begin(bool inWantRepeat);							///< Starts the next wave once it is prepared. Repeated waves are larger
	void				Stop()												{ m_WantToRun = false; }	///< The wave counts as finished
	Task				WaitForLoadingFinished();

private:
	using Wave = BioHazardResourceContainer::Wave;
	using ObjectHolder = BioHazardResourceContainer::ObjectHolder;

	void				OnCreated() override;
	void				OnDisabled() override								{ StopTasks(this); }

	Task				SetUpWave();
	Task				SetUpNextWave();
	Task				PrepareEnemies();
	Task				RunWave(bool inWantRepeat);
	Task				SpawnUntilOver();
	EmitterRespawnerBase *ChooseEmitter(const ObjectHolder &inEnemy);		///< None while no emitter can be used
	int					GetLiveCount() const;								///< Corpses count until they are gone
	void				ReportQueue();

	Ref<BioHazardResourceContainer> m_ResourceContainer;
	FIELD(int, m_CurrentWaveIndex);
	FIELD(int, m_WavesCount, -1);
	bool				m_WantToRun = false;
	TaskID				m_SetUpTask;
	std::vector<EmitterRespawnerBase *> m_UsableEmitters;					///< Scratch list
};
