#pragma once
#include "engine/core/Math.h"
#include <vector>

/// A smooth way through points, measured so that equal parts are equally long
class Curve
{
public:
	explicit			Curve(std::vector<Vec3> inPoints);					///< At least one
	Vec3				GetPoint(float inPart) const;						///< 0 is the first point, 1 the last
	float				GetLength() const									{ return m_Lengths.back(); }

private:
	static constexpr int cSteps = 16;										///< Places that are measured between two points

	Vec3				GetPointAt(float inIndex) const;

	std::vector<Vec3>	m_Points;
	std::vector<float>	m_Lengths;											///< Length of the way up to each measured place
};
