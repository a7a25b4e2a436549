#include "tests/engine/core/Probe.h"
#include <utility>

INTERFACE(IUsable);
COMPONENT(Probe, .m_Operations = { OPERATION(Probe, Hear) });

std::vector<std::string> Probe::sSaid;
std::map<std::string, std::function<void (Probe &)>> Probe::sDo;

void Probe::Say(const char *inStep)
{
	const std::string what = GetObject().GetName() + " " + inStep;
	sSaid.push_back(what);
	if (const auto found = sDo.find(what); found != sDo.end()) found->second(*this);
}

ProbeTest::Said ProbeTest::Take(std::initializer_list<const char *> inSteps)
{
	Said taken = std::exchange(Probe::sSaid, { });
	if (inSteps.size() > 0)
		std::erase_if(taken, [inSteps](const std::string &inSaid)
		{
			return std::none_of(inSteps.begin(), inSteps.end(), [&](const char *inStep) { return inSaid.ends_with(std::string(" ") + inStep); });
		});
	return taken;
}
