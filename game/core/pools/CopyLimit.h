#pragma once
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"

/// The number of copies to make beforehand. One that would stall the load is an error in the log, and counts as 1
template <class Number> Number LimitCopies(Number inWanted, const SceneObject &inOwner)
{
	static constexpr int cMost = 200;
	if (inWanted <= cMost) return inWanted;
	Log::Error(inOwner.GetPath(), " wants ", inWanted, " copies; the most is ", cMost);
	return 1;
}
