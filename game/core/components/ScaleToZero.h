#pragma once
#include "engine/core/Task.h"

/// Makes its object vanish, whatever else scales it: a limb that was shot off, for one
class ScaleToZero : public Component
{
private:
	void				OnFirstRun() override								{ StartTask(this, EnableSoon()); }
	void				OnLate() override;
	Task				EnableSoon();

	bool				m_Enabled = false;
};
