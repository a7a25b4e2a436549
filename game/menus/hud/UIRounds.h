#pragma once
#include "engine/widgets/UISprite.h"

/// A row of equal pictures for the rounds of a magazine. It ends at the widget's right side, and moves closer together when there are many
class UIRounds : public UISprite
{
public:
	FIELD(int, m_NumRounds);
	FIELD(int, m_NumLeft);													///< The rounds that are left; the others are shown faint

private:
	void				Draw(UIGeometry &ioGeometry) const override;
	bool				HasChanged() override;

	UIMemory<int, int>	m_SeenRounds;
};
