#pragma once
#include "engine/core/Component.h"

/// Shows one line over everything while the player's progress doesn't reach the disk. After that it is shown again only when a save has worked in between
class SaveWarning : public Component
{
public:
	static constexpr double cPatience = 1;									///< Real seconds in which a save may still work: a virus scanner is no news
	static constexpr double cDuration = 12;									///< Real seconds that the line is shown

	std::string			GetLine() const;									///< Empty when nothing is to be shown
	static void			LeaveToOther();										///< Something else tells it in this frame

private:
	void				OnFrame() override;
	void				OnGui() override;

	double				m_Since = 0;										///< When saves began to fail, in real seconds; 0 while they work
};
