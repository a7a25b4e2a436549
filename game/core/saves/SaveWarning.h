#pragma once
#include "engine/core/Component.h"

/// Shows one line over everything while the player's progress doesn't reach the disk. After that it is shown again only when a save has worked in between
class SaveWarning : public Component
{
public:
	static constexpr double cDuration = 12;									///< Real seconds that the line is shown

	std::string			GetLine() const;									///< Empty when nothing is to be shown

private:
	void				OnFrame() override;
	void				OnGui() override;

	double				m_End = 0;										///< When the line disappears, in seconds since the program's start; 0 while saves work
};
