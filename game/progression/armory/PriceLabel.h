#pragma once
#include "engine/widgets/UILabel.h"

/// Shows prices in the colours of their currency
namespace PriceLabel
{
	inline void SetLabelGoldColor(UILabel &ioLabel)
	{
		ioLabel.m_Color = { 1, 215 / 255.0f, 0, 1 };
		ioLabel.m_Effect = ELabelEffect::Outline;
		ioLabel.m_EffectColor = ioLabel.m_Color.WithAlpha(128 / 255.0f);
	}

	inline void ShowCredits(UILabel &ioLabel, float inCredits)
	{
		ioLabel.m_Text = Text(inCredits);
		ioLabel.m_Color = { 219 / 255.0f, 254 / 255.0f, 254 / 255.0f, 1 };
		ioLabel.m_Effect = ELabelEffect::Outline;
		ioLabel.m_EffectColor = { 0, 55 / 255.0f, 50 / 255.0f, 1 };
	}

	inline void ShowGold(UILabel &ioLabel, float inBars)
	{
		ioLabel.m_Text = Text(inBars, " GOLD");
		SetLabelGoldColor(ioLabel);
	}
}
