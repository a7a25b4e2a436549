#pragma once
#include "engine/core/Component.h"

/// Shows one line over everything while the player's progress doesn't reach the disk. When he has seen it, it comes again only after a save has worked
class SaveWarning : public Component
{
public:
	static constexpr double cDuration = 12;									///< Real seconds that the line is shown

	std::string			GetLine() const;									///< Empty when nothing is to be shown
	static void			LeaveToOther();										///< Something else tells it in this frame

private:
	void				OnFrame() override;
	void				OnGui() override;

	double				m_TimeShown = 0;									///< Real seconds, without those that he was away
};
