#pragma once
#include "engine/widgets/UIElement.h"

class UIGeometry;

ENUM(EPivot, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)

/// What can be seen: a picture or a text. It is a unit square, so that its object's local scale is its size in pixels; a negative
/// scale mirrors it. All fields may be written at any time, also by tweens and curves: what changed is drawn anew by itself
class UIWidget : public UIElement
{
public:
	FIELD(Color, m_Color);													///< Multiplies
	FIELD(EPivot, m_Pivot, EPivot::Center);									///< The point of it that lies where its object is

	Vec2				GetPivotOffset() const;								///< x: 0 left, -0.5 middle, -1 right; y: 0 top, 0.5 middle, 1 bottom
	virtual Vec2		GetRelativeSize() const								{ return { 1, 1 }; }	///< In units of its scale. A text is as wide as its letters
	virtual Vec2		GetNaturalSize() const								{ return { }; }			///< In pixels, as it was painted; zero when it has none
	Bounds				GetBounds(const Pose &inToSpace) const;				///< The box around it, moved by a pose

	/// Draws itself into a square of 1 x 1 whose upper left corner is (0, 0)
	virtual void		Draw(UIGeometry &ioGeometry) const = 0;
	virtual bool		HasChanged()										{ return false; }		///< Besides its place, pivot and colour, since the last call
};
