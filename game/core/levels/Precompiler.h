#pragma once
#include <utility>

/// The first step of the warm-up in CacheObjects. Native code needs no preparation, so this class only remembers that the step was done
class Precompiler
{
public:
	static bool			PrecompileProject()									{ return !std::exchange(m_IsDone, true); }	///< Returns true the first time

private:
	static inline bool	m_IsDone = false;
};
