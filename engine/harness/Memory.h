#pragma once

/// The memory that this process holds, in megabytes
namespace Memory
{
	double				GetResident();
	double				GetPeak();											///< Highest resident memory since the start or the last ResetPeak
	void				ResetPeak();
}
