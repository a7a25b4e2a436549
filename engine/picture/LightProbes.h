#pragma once
#include "engine/core/Math.h"
#include "engine/core/Resource.h"

/// Light that comes to a point from all sides, baked lamps included: what a surface there gets is m_All + the product of its normal and m_Slopes, for each colour
struct LightProbe
{
	Vec3				m_All;												///< Red, green, blue; linear
	Vec3				m_Slopes[3];										///< Of red, green, blue: towards the light

	Vec3				GetMainDirection(float &outShare) const;			///< Where most of it comes from, and how much of it
	LightProbe			operator * (float inF) const						{ return { m_All * inF, { m_Slopes[0] * inF, m_Slopes[1] * inF, m_Slopes[2] * inF } }; }
	LightProbe			operator + (const LightProbe &inP) const			{ return { m_All + inP.m_All, { m_Slopes[0] + inP.m_Slopes[0], m_Slopes[1] + inP.m_Slopes[1], m_Slopes[2] + inP.m_Slopes[2] } }; }
};

/// Probes on a grid, for what moves
class LightProbes final : public Resource
{
public:
	LightProbe			GetAt(const Vec3 &inPoint) const;					///< In the world; between probes it is mixed, outside the nearest ones count

	Vec3				m_First, m_Step{ 1, 1, 1 };							///< Where the first one is, and the way to the next along each axis
	int					m_Counts[3] = { };
	std::vector<LightProbe> m_Probes;											///< x first, then y, then z
};
