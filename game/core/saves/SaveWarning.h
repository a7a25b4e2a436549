#pragma once
#include "engine/core/Component.h"

/// Shows a warning over everything else when the player's progress can't be saved. After cDuration, the warning disappears until a save has worked and another
/// fails
class SaveWarning : public Component
{
public:
	static constexpr double cDuration = 12;									///< Real seconds for which the warning is shown

	std::string			GetLine() const;									///< The warning's text; empty when no warning is to be shown
	static void			LeaveToOther();										///< Hides this warning for one frame. Call it while another class shows the warning

private:
	void				OnFrame() override;
	void				OnGui() override;

	/// Real seconds for which the warning was shown. Time in which the player was away doesn't count
	double				m_TimeShown = 0;
};
