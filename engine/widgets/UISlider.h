#pragma once
#include "engine/sound/AudioClip.h"
#include "engine/widgets/UIBinding.h"
#include "engine/widgets/UIControl.h"

class UISprite;

/// A value from 0 to 1, with a thumb that a finger drags along a bar
class UIValueBar : public UIControl
{
public:
	FIELD(float, m_Value, 0);												///< Read it at any time; write it through SetValue
	FIELD(Ref<UISprite>, m_Bar);											///< The thumb's way. None: the collider is
	FIELD(Ref<SceneObject>, m_Thumb);										///< Below this object
	FIELD(bool, m_IsUpright, false);

	float				GetValue() const									{ return m_Value; }
	virtual void		SetValue(float inValue) = 0;						///< Kept between 0 and 1

	/// The thumb, or the bar itself, is pressed or let go. The base lets the value follow the finger
	virtual void		OnPressThumb(SceneObject &inThumb, bool inIsDown);

protected:
	bool				TakesDrags() const override							{ return true; }
	float				GetSlack() const override							{ return 0; }
	void				OnHeld(SceneObject &inObject, bool inIsDown, const Vec3 &inPlace) override;
	void				OnDragged(const Vec3 &inPlace, const Vec3 &inBefore) override;
	virtual float		GetThumbLength() const								{ return 0; }		///< As a part of the way, on which the whole thumb stays
	virtual bool		IsReversed() const									{ return false; }	///< From the right or the top
	Bounds				GetWay() const;										///< In this object's space
	void				PlaceThumb();

private:
	float				GetValueAt(const Vec3 &inPlace) const;

	float				m_Grip = 0;											///< From the finger's place to the value
	bool				m_IsFollowing = false;
};

/// Reports a changed value inside its setter, and its first value at its first run. The bar's fill shows it
class UISlider : public UIValueBar
{
public:
	FIELD(int, m_NumSteps, 0);												///< Above 1: only so many values, evenly spread, the ends included
	FIELD(UIBinding, m_OnChange);											///< Takes the value: void OnLookChanged(float inValue)
	FIELD(Res<AudioClip>, m_StepSound);										///< When the player moves it to another step

	void				SetValue(float inValue) override;					///< Reports nothing when it stays the same
	void				Report();											///< Whether or not it has changed

protected:
	void				OnFirstRun() override								{ Report(); }
	void				OnLate() override;
	bool				TakesFocus() const override							{ return IsEnabled(); }
	bool				TakesPushes(const Vec2 &inSide) const override		{ return (m_IsUpright? inSide.y : inSide.x) != 0; }
	void				OnPushed(const Vec2 &inSide) override;
	void				OnPressed(bool inIsDown) override					{ m_IsPressed = inIsDown; }

private:
	bool				m_IsPressed = false;
};
