#pragma once
#include "engine/widgets/UIAnchor.h"
#include "engine/widgets/UISprite.h"

/// A control in the menu where the player lays out his HUD. Dragging it moves the anchor that it sits under; letting it go saves that
class ControlItemScript : public Component
{
public:
	FIELD(Ref<UISprite>, m_SecondarySprite);
	FIELD(bool, IsPauseMenuControl);										///< The running HUD takes over each change

	void				ComputeBounds();									///< For the screen as it is now
	void				Activate(bool inIsActive);							///< Shows it, and lets it be pressed

	void				OnDrag(Vec2 inPixels);
	void				OnPress(bool inIsDown);

private:
	void				OnCreated() override;
	void				OnEnabled() override								{ ComputeBounds(); }
	void				StorePosition() const;

	Ref<SceneObject>	m_ParentMenuObject;
	Ref<UIAnchor>		m_ParentAnchor;
	bool				isActive = false;
	Vec2				m_Min, m_Max;										///< Of the anchor's offset
};
