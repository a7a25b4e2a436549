#pragma once

/// The memory that this process holds, in megabytes
namespace Memory
{
	double				GetResident();
	double				GetPeak();											///< Of the resident memory, since the start or ResetPeak
	void				ResetPeak();
}
