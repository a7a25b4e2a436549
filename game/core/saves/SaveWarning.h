#pragma once
#include "engine/core/Component.h"

/// Shows one line over everything while the player's progress doesn't reach the disk. After that it is shown again only when a save has worked in between
class SaveWarning : public Component
{
public:
	static constexpr double cDuration = 12;									///< Real seconds that the line is shown

	std::string			GetLine() const;									///< Empty when nothing is to be shown
	static void			LeaveToOther();										///< Something else tells it in this frame

private:
	void				OnGui() override;
};
