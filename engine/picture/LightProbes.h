#pragma once
#include "engine/core/Math.h"
#include "engine/core/Resource.h"

/// The light that reaches a point from all sides, baked lamps included.
/// For each colour, a surface gets m_All + the dot product of its normal and m_Slopes
struct LightProbe
{
	Vec3				m_All;												///< The mean light in red, green and blue; linear
	Vec3				m_Slopes[3];										///< For red, green and blue: points to where the light comes from

	Vec3				GetMainDirection(float &outShare) const;			///< The direction from which most of the light comes, and its share of all light
	LightProbe			operator * (float inF) const	{ return { m_All * inF, { m_Slopes[0] * inF, m_Slopes[1] * inF, m_Slopes[2] * inF } }; }
	LightProbe			operator + (const LightProbe &inP) const
	{
		return { m_All + inP.m_All, { m_Slopes[0] + inP.m_Slopes[0], m_Slopes[1] + inP.m_Slopes[1], m_Slopes[2] + inP.m_Slopes[2] } };
	}
};

/// Probes on a grid, which light moving things
class LightProbes final : public Resource
{
public:
	/// inPoint is in world space. The result is mixed from the probes around this point; outside of the grid, from the nearest probes
	LightProbe			GetAt(const Vec3 &inPoint) const;

	Vec3				m_First, m_Step{ 1, 1, 1 };							///< Position of the first probe, and the distance to the next one along each axis
	int					m_Counts[3] = { };
	std::vector<LightProbe> m_Probes;											///< Ordered by x first, then y, then z
};
