#pragma once
#include <utility>

/// The first step of the warm-up. Native code needs no preparation, so it only remembers that it has run
class Precompiler
{
public:
	static bool			PrecompileProject()									{ return !std::exchange(m_IsDone, true); }	///< Returns true the first time

private:
	static inline bool	m_IsDone = false;
};
