#pragma once
#include "engine/core/Task.h"

/// Keeps its object at scale 0, whatever else scales it, such as a limb that was shot off
class ScaleToZero : public Component
{
private:
	void				OnFirstRun() override								{ StartTask(this, EnableSoon()); }
	void				OnLate() override;
	Task				EnableSoon();

	bool				m_Enabled = false;
};
