#pragma once
#include "engine/core/Task.h"
#include "engine/font/Lettering.h"

/// Plays all clips of the figure on its object, or below it, one after the other
class ClipShow : public Component
{
public:
	FIELD(int, m_First, 0);													///< So that not all begin with the same one
	FIELD(float, m_Pause, 0.4f);
	FIELD(Ref<Lettering>, m_Sign);											///< Tells the clip's name

private:
	void			OnFirstRun() override									{ StartTask(this, Show()); }
	Task			Show();
};
