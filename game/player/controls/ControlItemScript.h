#pragma once
#include "engine/widgets/UIAnchor.h"
#include "engine/widgets/UISprite.h"

/// A control in the menu where the player arranges the HUD. Dragging it moves the anchor above it, and letting it go saves the anchor's position
class ControlItemScript : public Component
{
public:
	FIELD(Ref<UISprite>, m_SecondarySprite);
	FIELD(bool, IsPauseMenuControl);										///< If true, each change is also applied to the running HUD

	void				ComputeBounds();									///< Works out the limits for the present size of the screen
	void				Activate(bool inIsActive);							///< Shows it, and allows it to be pressed

	void				OnDrag(Vec2 inPixels);
	void				OnPress(bool inIsDown);

private:
	void				OnCreated() override;
	void				OnEnabled() override								{ ComputeBounds(); }
	void				StorePosition() const;

	Ref<SceneObject>	m_ParentMenuObject;
	Ref<UIAnchor>		m_ParentAnchor;
	bool				isActive = false;
	Vec2				m_Min, m_Max;										///< Limits of the anchor's offset
};
