#pragma once
#include <algorithm>
#include <cstdint>
#include <numeric>
#include <vector>

/// Disjoint sets (union-find): joins numbered items into groups. One item of each group is its leader
class Groups
{
public:
	explicit			Groups(uint32_t inCount) : m_Leaders(inCount)		{ std::iota(m_Leaders.begin(), m_Leaders.end(), 0u); }
	uint32_t			GetLeader(uint32_t inOf)
	{
		while (m_Leaders[inOf] != inOf) inOf = m_Leaders[inOf] = m_Leaders[m_Leaders[inOf]];
		return inOf;
	}
	/// Joins the groups of two items. The leader with the smaller number leads the joined group
	void				Join(uint32_t inA, uint32_t inB)
	{
		inA = GetLeader(inA);
		inB = GetLeader(inB);
		m_Leaders[std::max(inA, inB)] = std::min(inA, inB);
	}

private:
	std::vector<uint32_t> m_Leaders;
};
