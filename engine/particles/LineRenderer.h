#pragma once
#include "engine/picture/Renderer.h"

/// A band through points that always shows its broad side
class LineRenderer final : public Component
{
public:
	FIELD(Res<Material>, m_Material);
	FIELD(bool, m_IsInWorld, true);											///< Else the points are in the object's space
	FIELD(std::vector<Vec3>, m_Points);										///< All fields may be written at any time
	FIELD(float, m_StartWidth, 0.1f);
	FIELD(float, m_EndWidth, 0.1f);
	FIELD(Color, m_StartColor);
	FIELD(Color, m_EndColor);

private:
	void				OnEnabled() override;
	void				OnDisabled() override;
};

/// A band that its object draws behind it and that fades with time
class TrailRenderer final : public Component
{
public:
	FIELD(Res<Material>, m_Material);
	FIELD(float, m_Seconds, 0.5f);											///< How long each piece lasts, in game time
	FIELD(float, m_MinStep, 0.1f);
	FIELD(float, m_StartWidth, 0.1f);
	FIELD(float, m_EndWidth, 0);
	FIELD(Color, m_StartColor);
	FIELD(Color, m_EndColor, 1, 1, 1, 0);

	void				Clear();

private:
	friend class TrailStepper;
	void				OnEnabled() override;
	void				OnDisabled() override;

	struct Piece { Vec3 m_Point; double m_Moment; };
	std::vector<Piece>	m_Pieces;
};
