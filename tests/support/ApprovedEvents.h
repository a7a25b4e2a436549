#pragma once
#include "tests/support/EventRecorder.h"
#include <optional>

/// What happens in each of some fights. tests/fights/NAME.txt holds what did when somebody last looked at it: what comes by chance stands in brackets
class ApprovedEvents
{
public:
	explicit			ApprovedEvents(const std::string &inName, EventRecorder::EOf inOf = EventRecorder::EOf::Fight);
						~ApprovedEvents();									///< With APPROVE=1 in the environment, writes the file anew

	/// Plays the same fight some times. inBegin isn't recorded. Returns an empty text when all is as in the file
	std::string			Compare(const std::string &inTitle, const std::function<void ()> &inBegin, const std::function<void ()> &inPlay);
	/// Call it in inPlay to let time pass. With APPROVE=1 it lasts now longer, now shorter, so that balance values may change
	void				Watch(double inSeconds);

private:
	struct Fight { EventRecorder::Events m_Must, m_May; };

	std::string			m_File, m_NewText;
	EventRecorder::EOf	m_Of;
	std::map<std::string, Fight> m_Fights;
	std::optional<EventRecorder> m_Recorder;
	double				m_Pace = 1;
};
