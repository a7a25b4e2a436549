#pragma once
#include "engine/core/Enum.h"
#include <concepts>
#include <ostream>

/// Lets a failed test print the name of an enumeration's value, such as a level, not its bytes
template <class E> requires requires(E inValue) { { NamesOf(inValue) } -> std::same_as<const EnumNames &>; }
void PrintTo(const E &inValue, std::ostream *ioTo)
{
	const std::string &name = ToName(inValue);
	*ioTo << (name.empty()? std::to_string(int32_t(inValue)) : name);
}
