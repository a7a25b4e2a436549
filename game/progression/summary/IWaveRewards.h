#pragma once
#include <cstdint>

/// What the summary needs to know of an arena with waves
class IWaveRewards
{
public:
	virtual				~IWaveRewards() = default;

	/// Returns the credits for all waves before the present one; inCountActual adds the present one
	virtual int32_t		GetAllMoneyRewards(bool inCountActual) const = 0;
	virtual int32_t		GetAllGoldRewards(bool inCountActual) const = 0;
	virtual bool		IsCurrentWavePaid() const = 0;
	virtual int32_t		GetCurrentWaveIndex() const = 0;
	virtual int32_t		GetWaveCount() const = 0;
};
