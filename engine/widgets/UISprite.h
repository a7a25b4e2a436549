#pragma once
#include "engine/widgets/UIAtlas.h"
#include "engine/widgets/UIWidget.h"

ENUM(EFill, Right, Left, Up, Down, Clockwise, CounterClockwise)

/// A picture of an atlas. An unknown name, or none, shows nothing
class UISprite : public UIWidget
{
public:
	FIELD(Res<UIAtlas>, m_Atlas);
	FIELD(std::string, m_Sprite);
	FIELD(float, m_Fill, 1);												///< How much of it shows
	FIELD(EFill, m_FillTo, EFill::Right);									///< Where it grows to; round from the top

	const UIAtlas::Sprite * GetSprite() const								{ return m_Atlas? m_Atlas->GetSprite(m_Sprite) : nullptr; }
	Vec2				GetNaturalSize() const override;
};

/// Cut in nine, so that its border keeps its width whatever its size
class UISlicedSprite : public UISprite
{
public:
	FIELD(float, m_BorderScale, 1);
};
