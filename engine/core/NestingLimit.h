#pragma once
#include "engine/core/Text.h"
#include <stdexcept>

/// Counts the depth of a recursion that a file controls, and throws before the stack overflows
class NestingLimit
{
public:
	NestingLimit(int &ioDepth, int inLimit, const char *inWhat) : m_Depth(ioDepth)
	{
		if (m_Depth >= inLimit) throw std::runtime_error(Text(inWhat, " are nested more than ", inLimit, " deep"));
		++m_Depth;
	}
	NestingLimit(const NestingLimit &) = delete;
	~NestingLimit()															{ --m_Depth; }

private:
	int &				m_Depth;
};
