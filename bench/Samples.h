#pragma once
#include <algorithm>
#include <vector>

/// Measured values, of which the typical and the bad ones are wanted
class Samples
{
public:
	void				Add(double inValue)									{ m_Values.push_back(inValue); }
	size_t				GetCount() const									{ return m_Values.size(); }
	double				GetMedian()											{ return GetPercentile(50); }

	double				GetPercentile(size_t inPercent)
	{
		std::ranges::sort(m_Values);
		return m_Values.at(std::min(m_Values.size() * inPercent / 100, m_Values.size() - 1));
	}

private:
	std::vector<double>	m_Values;
};
