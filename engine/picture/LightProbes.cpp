#include "engine/picture/LightProbes.h"

Vec3 LightProbe::GetMainDirection(float &outShare) const
{
	const Vec3 sum = m_Slopes[0] + m_Slopes[1] + m_Slopes[2];
	const float all = m_All.x + m_All.y + m_All.z, length = sum.GetLength();
	outShare = all > 0? Clamp01(length / all) : 0;
	return length > 0? sum / length : cUp;
}

LightProbe LightProbes::GetAt(const Vec3 &inPoint) const
{
	if (m_Probes.empty()) return { };
	int cell[3];
	float part[3];
	for (int axis = 0; axis < 3; ++axis)
	{
		const float place = std::clamp((inPoint[axis] - m_First[axis]) / m_Step[axis], 0.0f, float(m_Counts[axis] - 1));
		cell[axis] = std::min(int(place), std::max(0, m_Counts[axis] - 2));
		part[axis] = place - float(cell[axis]);
	}
	LightProbe sum;
	for (int corner = 0; corner < 8; ++corner)
	{
		float weight = 1;
		int at[3];
		for (int axis = 0; axis < 3; ++axis)
		{
			const int up = corner >> axis & 1;
			weight *= up? part[axis] : 1 - part[axis];
			at[axis] = std::min(cell[axis] + up, m_Counts[axis] - 1);
		}
		if (weight > 0) sum = sum + m_Probes[size_t((at[2] * m_Counts[1] + at[1]) * m_Counts[0] + at[0])] * weight;
	}
	return sum;
}
