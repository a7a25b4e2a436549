#pragma once
#include "engine/widgets/UIBinding.h"
#include "engine/widgets/UIControl.h"

class UISprite;

/// A value from 0 to 1, with a thumb that a finger drags along a bar
class UIValueBar : public UIControl
{
public:
	FIELD(float, m_Value, 0);												///< Read it at any time; write it through SetValue
	FIELD(Ref<UISprite>, m_Bar);											///< Shows the value by its fill and is as long as the thumb's way. None: the collider is
	FIELD(Ref<SceneObject>, m_Thumb);
	FIELD(bool, m_IsUpright, false);										///< From the bottom to the top

	float				GetValue() const									{ return m_Value; }
	virtual void		SetValue(float inValue) = 0;						///< Kept between 0 and 1

	virtual void		OnPressThumb(SceneObject &inThumb, bool inIsDown);	///< The thumb, or the bar, is held. The base lets the value follow the drag
};

/// Reports a changed value inside its setter, and its first value at its first run
class UISlider : public UIValueBar
{
public:
	FIELD(int, m_NumSteps, 0);												///< Above 1: only so many values, evenly spread, the ends included
	FIELD(UIBinding, m_OnChange);											///< Takes the value: void OnLookChanged(float inValue)

	void				SetValue(float inValue) override;					///< Reports nothing when it stays the same
	void				Report();											///< Whether or not it has changed
};
