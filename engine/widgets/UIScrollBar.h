#pragma once
#include "engine/widgets/UISlider.h"

class UIDraggablePanel;

/// Moves a panel from its start (0) to its end (1) and shows where it stands. The value reads back as it was written
class UIScrollBar : public UIValueBar
{
public:
	FIELD(Ref<UIDraggablePanel>, m_Panel);

	void				SetValue(float inValue) override;
};
