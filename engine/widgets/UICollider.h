#pragma once
#include "engine/widgets/UIElement.h"

/// Where its object can be touched. Without any picture it keeps touches from what lies behind
class UICollider : public UIElement
{
public:
	FIELD(Vec2, m_Center);
	FIELD(Vec2, m_Size);													///< Zero: a panel's clip rectangle, else the box around all widgets on the object and below
	FIELD(bool, m_TakesFocus, true);										///< Off: fingers and the mouse reach it, keys and pads don't

	Bounds				GetBounds() const;									///< In its object's space
};
