#pragma once
#include "engine/paths/PathSeeker.h"
#include <memory>

class dtNavMesh;
class dtNavMeshQuery;

/// Who walks there, and how finely the ground is measured: content/Settings/Paths.xml
struct Walker
{
	FIELD(float, m_Radius, 0.4f);
	FIELD(float, m_Height, 1.8f);
	FIELD(float, m_Climb, 0.35f);											///< The highest step
	FIELD(float, m_Slope, 50);
	FIELD(float, m_Cell, 0.2f);												///< Size of a measured cell; half of it upwards
};

/// Triangles in the world, three corners each, that face where Cross(second - first, third - first) leads
struct Terrain
{
	void				AddSolid(const std::vector<Vec3> &inCorners);		///< Nobody walks inside the convex body around these points

	struct Solid
	{
		std::vector<Vec3> m_Outline;										///< As seen from above
		Bounds			m_Bounds;
	};
	std::vector<Vec3>	m_Ground, m_Obstacles;
	std::vector<Solid>	m_Solids;
};

/// The ground that a walker can reach, as polygons, and the shortest ways over it
class WalkableMesh
{
public:
						WalkableMesh(const Terrain &inTerrain, const Walker &inWalker);	///< Throws when the ground is too large
						~WalkableMesh();
	FoundPath			Find(const Vec3 &inFrom, const Vec3 &inTo) const;
	int					GetNumPolygons() const;

private:
	std::unique_ptr<dtNavMesh, void (*)(dtNavMesh *)> m_Mesh;
	std::unique_ptr<dtNavMeshQuery, void (*)(dtNavMeshQuery *)> m_Query;
};
