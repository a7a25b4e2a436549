#include "engine/core/Clock.h"
#include "game/progression/modes/ArenaStatistics.h"
#include "game/progression/modes/BioHazardSelector.h"

/// The score of a bio-hazard run, its clock, which counts up, and the count of the wave's enemies that are left
class BioHazardStatistics : public ArenaStatistics
{
	void				OnCreated() override;
	TimeUpdater::ViewMode GetViewMode() const override						{ return TimeUpdater::ViewMode::BioHazard; }
	Task				RunClock() override;
	void				OnDeath(int inNumLeft, IBrain &inBrain) override;
	void				ShowCounter() const;

	FIELD(int, m_ZombieDeathsCounter);										///< Deaths since the wave was loaded
	FIELD(int, m_ZombieCountInWave);
};

COMPONENT(BioHazardStatistics);

void BioHazardStatistics::OnCreated()
{
	ArenaStatistics::OnCreated();
	BioHazardSelector &selector = GetObject().Need<BioHazardSelector>();
	selector.OnWaveQueueChanged.Add(this, [this](int, int, int, int inSize)
	{
		m_ZombieCountInWave = inSize;
		ShowCounter();
	});
	selector.OnWaveLoaded.Add(this, [this](int, int)
	{
		m_ZombieDeathsCounter = 0;
		ShowCounter();
	});
}

Task BioHazardStatistics::RunClock()
{
	TimeUpdater::ShowZombieCounter(true);
	const double start = Clock::Now();
	while (CanPlay)
	{
		TimeUpdater::SetTime(float(Clock::Now() - start), "[DBFEFE]");
		co_await Seconds(0.6);
	}
}

void BioHazardStatistics::OnDeath(int inNumLeft, IBrain &inBrain)
{
	ArenaStatistics::OnDeath(inNumLeft, inBrain);
	++m_ZombieDeathsCounter;
	ShowCounter();
}

void BioHazardStatistics::ShowCounter() const
{
	TimeUpdater::SetZombieCounter(m_ZombieCountInWave - m_ZombieDeathsCounter, m_ZombieCountInWave);
}
