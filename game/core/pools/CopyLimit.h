#pragma once
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"

/// Returns the number of copies to make beforehand. If inWanted is so high that the copies would delay the load, logs an error and returns 1
template <class Number> Number LimitCopies(Number inWanted, const SceneObject &inOwner)
{
	static constexpr int cMost = 200;
	if (inWanted <= cMost) return inWanted;
	Log::Error(inOwner.GetPath(), " wants ", inWanted, " copies; the most is ", cMost);
	return 1;
}
