#pragma once
#include "engine/core/Component.h"

/// Tells the player in one line, over whatever he sees, that his progress doesn't reach the disk. Again only after a save has worked
class SaveWarning : public Component
{
public:
	static constexpr double cDuration = 12;									///< Real seconds

	std::string			GetLine() const;									///< Empty when there is nothing to tell

private:
	void				OnFrame() override;
	void				OnGui() override;

	double				m_End = 0;											///< Of the time since the program's start; 0 while saves work
};
