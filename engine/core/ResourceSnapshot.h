#pragma once
#include "engine/core/Resource.h"

namespace Resources
{
	/// Handles to everything that is loaded now. While they are kept, DropUnused forgets none of it
	std::vector<ResBase> TakeSnapshot();
}
