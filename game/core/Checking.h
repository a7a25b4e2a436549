#pragma once
#include "engine/core/Component.h"
#include "engine/core/Text.h"
#include <stdexcept>

class Checking
{
public:
	/// For created steps: a component that lacks what it can't do without is switched off, and the exception ends the step and tells what it was
	template <class T> static void NullCheck(const T &inReference, std::string_view inDescription, Component *inComponent = nullptr)
	{
		if (inReference) return;
		if (inComponent != nullptr) inComponent->SetEnabled(false);
		throw std::runtime_error(Text(inDescription, " is null!"));
	}
};
