#pragma once
#include <cstdint>

/// What the summary asks of a component that runs an arena's waves
class IWaveRewards
{
public:
	virtual				~IWaveRewards() = default;

	virtual int32_t		GetAllMoneyRewards(bool inCountActual) const = 0;	///< Of the waves so far, with or without the current one
	virtual int32_t		GetAllGoldRewards(bool inCountActual) const = 0;
	virtual bool		IsCurrentWavePaid() const = 0;
	virtual int32_t		GetCurrentWaveIndex() const = 0;
	virtual int32_t		GetWaveCount() const = 0;
};
