#pragma once
#include <concepts>
#include <functional>
#include <memory>

/// What follows an event, or the end of something that takes time
using Flow = std::function<void ()>;

inline void RunFlow(const Flow &inFlow)										{ if (inFlow) inFlow(); }

/// A piece of a graph: built once, run whenever its event comes. Copies share their nodes, so a delay in a step that is used twice has one countdown
class [[nodiscard]] FlowStep
{
public:
	using Start = std::function<void (const Flow &inEnded)>;

						FlowStep() = default;
						FlowStep(std::initializer_list<FlowStep> inSteps);	///< Starts all in their order without waiting, and ends with the last
	template <class Action> requires std::same_as<std::invoke_result_t<Action>, void>
						FlowStep(Action inAction)							: m_Start(MakeInstant(std::move(inAction))) { }
	static FlowStep		Lasting(Start inStart);								///< inStart begins the work and reports its end

	FlowStep			Then(const FlowStep &inNext) const;					///< inNext starts when this step has ended
	void				Run(const Flow &inEnded = { }) const;

private:
	static std::shared_ptr<const Start> MakeInstant(Flow inAction);

	std::shared_ptr<const Start> m_Start;
};
