#include "engine/harness/Memory.h"
#include <fstream>
#include <stdexcept>
#include <string>

static double ReadStatus(const std::string &inName)
{
	std::ifstream status("/proc/self/status");
	double kilobytes;
	for (std::string word; status >> word; )
		if (word == inName && status >> kilobytes) return kilobytes * 1024 / 1e6;
	throw std::runtime_error("the system doesn't tell " + inName);
}

double Memory::GetResident() { return ReadStatus("VmRSS:"); }
double Memory::GetPeak() { return ReadStatus("VmHWM:"); }
void Memory::ResetPeak() { std::ofstream("/proc/self/clear_refs") << "5"; }
