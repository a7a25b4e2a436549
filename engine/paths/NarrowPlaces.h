#pragma once
#include "engine/paths/WalkableMesh.h"

/// The mesh ends a walker's radius from everything solid. These find ways into what it leaves out, as behind a desk
namespace NarrowPlaces
{
	static constexpr float cDeepest = 3;									///< The most metres from a narrow place to the ground

	bool	IsNarrow(const WalkableMesh &inMesh, const Vec3 &inPlace);
	/// Whether somebody of this radius can walk straight on. There must be a floor all along
	bool	CanWalkStraight(const Vec3 &inFrom, const Vec3 &inTo, float inRadius);
	/// The nearest ground from which he can walk straight into a narrow place
	std::optional<Vec3> FindEntrance(const WalkableMesh &inMesh, const Vec3 &inPlace, float inRadius);
	/// Where somebody stops who is too broad to get in: the nearest ground from which nothing hides that place, as before a desk
	std::optional<Vec3> FindOutpost(const WalkableMesh &inMesh, const Vec3 &inPlace);
}
