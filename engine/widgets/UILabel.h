#pragma once
#include "engine/widgets/UIWidget.h"

class UIFont;

ENUM(ELabelEffect, None, Shadow, Outline)

/// A text. Its object's local scale is the height of a line. "[FFA62B]" colours what follows and "[-]" goes back to the colour before;
/// lines end at a line feed and, where a width is given, between words
class UILabel : public UIWidget
{
public:
	FIELD(std::string, m_Text);
	FIELD(Res<UIFont>, m_Font);												///< None: the game's own
	FIELD(ELabelEffect, m_Effect, ELabelEffect::None);
	FIELD(Color, m_EffectColor, 0, 0, 0, 1);
	FIELD(int, m_LineWidth, 0);												///< In the units of its scale; 0: lines end at line feeds only
	FIELD(float, m_Spacing, 0);												///< More room between letters, as a part of the line's height

	Vec2				GetRelativeSize() const override;
};
