#pragma once
#include "engine/core/SceneObject.h"

ENUM(ELight, Point, Spot, Directional)

/// Colours are as the display shows them; light is reckoned with their squares
inline Vec3			ToLight(const Color &inColor)							{ return { inColor.r * inColor.r, inColor.g * inColor.g, inColor.b * inColor.b }; }

/// All fields may be written at any time
class Light final : public Component
{
public:
	FIELD(ELight, m_Kind, ELight::Point);
	FIELD(Color, m_Color);
	FIELD(float, m_Intensity, 1);
	FIELD(float, m_Range, 10);
	FIELD(float, m_Radius);													///< Of a point light, in metres. A wide one doesn't glare on what is close to it
	FIELD(float, m_SpotAngle, 60);
	FIELD(int, m_Layers, -1);												///< Bit per layer that it lights
	FIELD(bool, m_IsBaked, false);											///< Already in the light maps and probes: it lights only what has neither

	static const std::vector<Light *> &GetAll();							///< All enabled ones
	static Vec3			GetAllAt(const Vec3 &inPoint, int inLayer);			///< What comes through a point from all sides, as a number for each colour: for smoke, which has no surface

private:
	void				OnEnabled() override;
	void				OnDisabled() override;
};

/// A light as content/Shaders/Surface.glsl reckons it: three rows of four numbers
struct Lamp
{
						Lamp() = default;
	explicit			Lamp(const Light &inLight);
	float				GetStrengthAt(const Vec3 &inPoint) const;			///< What its colour is multiplied by there, on a surface that faces it

	Vec3				m_Position;
	float				m_Fade = 0;											///< 1 / the square of its range
	Vec3				m_Color;											///< Linear, with its intensity
	float				m_Softness = 0;										///< Of a spot's edge
	Vec3				m_Forward;
	float				m_Edge = 0;											///< Cosine of the angle where a spot ends. Of a point light: -2 minus the square of its radius
};
