#pragma once
#include "engine/widgets/UIDraggablePanel.h"
#include "engine/widgets/UISlider.h"

/// Moves a panel from its start (0) to its end (1) and shows where it stands. The value reads back as it was written
class UIScrollBar : public UIValueBar
{
public:
	FIELD(Ref<UIDraggablePanel>, m_Panel);
	FIELD(Ref<SceneObject>, m_Length);										///< Below the thumb: scaled to the part of the bar that the panel shows of its content

	void				SetValue(float inValue) override;

protected:
	bool				IsReversed() const override							{ return m_IsUpright; }
	float				GetThumbLength() const override						{ return m_ThumbLength; }
	void				OnLate() override;

private:
	float				m_ThumbLength = 0;
	Vec3				m_PanelPlace;										///< As this bar last saw it
};
