#include "game/script_layer/runtime/FlowStep.h"
#include <vector>

FlowStep::FlowStep(std::initializer_list<FlowStep> inSteps)
{
	if (inSteps.size() == 0) return;
	m_Start = std::make_shared<const Start>([steps = std::vector<FlowStep>(inSteps)](const Flow &inEnded)
	{
		for (size_t i = 0; i + 1 < steps.size(); ++i) steps[i].Run();
		steps.back().Run(inEnded);
	});
}

std::shared_ptr<const FlowStep::Start> FlowStep::MakeInstant(Flow inAction)
{
	return std::make_shared<const Start>([action = std::move(inAction)](const Flow &inEnded)
	{
		action();
		RunFlow(inEnded);
	});
}

FlowStep FlowStep::Lasting(Start inStart)
{
	FlowStep step;
	step.m_Start = std::make_shared<const Start>(std::move(inStart));
	return step;
}

FlowStep FlowStep::Then(const FlowStep &inNext) const
{
	return Lasting([first = *this, inNext](const Flow &inEnded) { first.Run([inNext, inEnded]() { inNext.Run(inEnded); }); });
}

void FlowStep::Run(const Flow &inEnded) const
{
	if (m_Start) (*m_Start)(inEnded);
	else RunFlow(inEnded);
}
