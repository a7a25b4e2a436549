#pragma once
#include "engine/core/SceneObject.h"
#include "engine/picture/Texture.h"

ENUM(EClear, Sky, Depth, Nothing)											///< The whole picture, its depth alone, or nothing

/// Draws what it sees, along its object's forward axis, into the window or a texture. All fields may be written at any time
class Camera final : public Component
{
public:
	FIELD(float, m_FieldOfView, 62);										///< From top to bottom
	FIELD(float, m_Near, 0.05f);
	FIELD(float, m_Far, 200);
	FIELD(float, m_OrthoHeight, 0);											///< Above 0: no perspective, and this many units high
	FIELD(int, m_Order, 0);													///< Lower ones draw first
	FIELD(int, m_Layers, -1);												///< Bit per layer that it sees
	FIELD(EClear, m_Clear, EClear::Sky);
	FIELD(float, m_Contrast, 1);											///< Of baked light on what moves, from dark places to bright ones. Lower for what the player holds before his eyes
	FIELD(Color, m_Sky, 0.008f, 0.016f, 0.022f, 1);
	Res<RenderTexture>	m_Target;											///< None: the window

	Vec3				WorldToScreen(const Vec3 &inPoint) const;			///< Pixels from the lower left; z is the distance along the view, below 0 behind it
	Vec3				ScreenToWorld(const Vec3 &inPixels) const;
	Vec3				GetDirection(const Vec2 &inPixels) const;			///< From the camera through a point of the screen
	float				GetAspect() const;
	void				DrawNow();											///< Once more, out of turn; nothing without a display

	static Camera *		GetMain();											///< The first enabled one whose object is tagged "MainCamera"
	static const std::vector<Camera *> &GetAll();							///< All enabled ones

	Vec2				GetSlopes() const;									///< Half the view's width and height: a unit ahead, or anywhere without perspective

private:
	void				OnEnabled() override;
	void				OnDisabled() override;
	Vec2				GetSize() const;									///< Of its target in pixels
};
