#pragma once
#include "engine/widgets/UISprite.h"

/// A row with one picture for each round of a magazine. The row ends at the widget's right side. If there are many rounds, the pictures are closer together
class UIRounds : public UISprite
{
public:
	FIELD(int, m_NumRounds);
	FIELD(int, m_NumLeft);													///< Number of rounds left. The used rounds are drawn faint

private:
	void				Draw(UIGeometry &ioGeometry) const override;
	bool				HasChanged() override;

	UIMemory<int, int>	m_SeenRounds;
};
