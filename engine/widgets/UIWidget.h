#pragma once
#include "engine/widgets/UIElement.h"
#include "engine/widgets/UIGeometry.h"
#include <tuple>

class Texture;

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
	Bounds				GetBounds() const;									///< In its object's space

protected:
	// ---- For the drawing
	virtual void		Draw(UIGeometry &ioGeometry) const = 0;				///< All of its relative size
	virtual Texture *	GetTexture() const									{ return nullptr; }		///< None for letters: they share one with everybody
	virtual bool		HasChanged()										{ return false; }		///< Since the last call, besides its place, pivot and colour

private:
	friend class UIDrawing;

	struct State
	{
		bool			operator == (const State &) const = default;

		Vec3			m_Position, m_Scale;
		Quat			m_Rotation;
		Color			m_Color;
		EPivot			m_Pivot = EPivot::Center;
		int				m_Layer = 0;
		bool			m_IsShown = false;
	};
	State				m_Drawn;
	UIGeometry			m_Geometry;
	Texture *			m_DrawnTexture = nullptr;							///< Only compared
	int					m_Run = 0;											///< Of widgets that are drawn at once
	size_t				m_First = 0, m_Room = 0;							///< Its vertices there
};

/// Tells whether any value differs from that of the last call
template <class... T> class UIMemory
{
public:
	bool Differs(const T &...inValues)
	{
		if (m_Values == std::tie(inValues...)) return false;
		m_Values = std::tie(inValues...);
		return true;
	}

private:
	std::tuple<T...>	m_Values;
};
