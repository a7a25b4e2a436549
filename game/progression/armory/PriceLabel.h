#pragma once
#include "engine/widgets/UILabel.h"

/// A price in the colour of its currency
namespace PriceLabel
{
	inline void ShowCredits(UILabel &ioLabel, float inCredits)
	{
		ioLabel.m_Text = Text(inCredits);
		ioLabel.m_Color = { 219 / 255.0f, 254 / 255.0f, 254 / 255.0f, 1 };
	}

	inline void ShowGold(UILabel &ioLabel, float inBars)
	{
		ioLabel.m_Text = Text(inBars, " GOLD");
		ioLabel.m_Color = { 1, 215 / 255.0f, 0, 1 };
	}
}
