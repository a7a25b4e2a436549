#pragma once
#include <concepts>
#include <functional>
#include <memory>

/// A function that is called after an event, or at the end of a step that takes time
using Flow = std::function<void ()>;

inline void RunFlow(const Flow &inFlow)										{ if (inFlow) inFlow(); }

/// A part of a graph: it is built once and runs whenever its event comes. Copies
/// share their nodes, so a delay in a step that is used twice has only one countdown
class [[nodiscard]] FlowStep
{
public:
	using Start = std::function<void (const Flow &inEnded)>;

						FlowStep() = default;
						/// Starts all steps in order without waiting. Ends when the last step of the list ends
						FlowStep(std::initializer_list<FlowStep> inSteps);
	template <class Action> requires std::same_as<std::invoke_result_t<Action>, void>
						FlowStep(Action inAction)							: m_Start(MakeInstant(std::move(inAction))) { }
	static FlowStep		Lasting(Start inStart);								///< inStart starts the work and reports its end

	FlowStep			Then(const FlowStep &inNext) const;					///< inNext starts when this step has ended
	void				Run(const Flow &inEnded = { }) const;

private:
	static std::shared_ptr<const Start> MakeInstant(Flow inAction);

	std::shared_ptr<const Start> m_Start;
};
