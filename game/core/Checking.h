#pragma once
#include "engine/core/Component.h"
#include "engine/core/Text.h"
#include <stdexcept>

class Checking
{
public:
	/// Call it in OnCreated. If inReference is null, disables inComponent and throws an exception that contains inDescription
	template <class T> static void NullCheck(const T &inReference, std::string_view inDescription, Component *inComponent = nullptr)
	{
		if (inReference) return;
		if (inComponent != nullptr) inComponent->SetEnabled(false);
		throw std::runtime_error(Text(inDescription, " is null!"));
	}
};
