#pragma once
#include "engine/core/Math.h"
#include <vector>

class Mesh;

/// A box that throws a picture downwards, against its own up axis, onto what lies in it
struct DecalProjector
{
	Vec3				m_Position;
	Quat				m_Rotation;
	Vec3				m_Size{ 1, 1, 1 };
	float				m_CullingAngle = 90;								///< In degrees: faces that are turned farther away from its up axis stay clean
	float				m_Offset = 0.01f;									///< Metres between the decal and the surface
	int					m_Picture = 0;										///< Index in the set's m_Pictures
};

struct DecalVertex
{
	Vec3				m_Position, m_Normal;								///< In the world
	Vec2				m_UV;												///< Place in the projector's picture
	Vec2				m_LightUV;											///< Place in the light map of the mesh
	int					m_Bone;
};

/// The parts of a mesh's triangles that lie in the projector's box, three vertices each.
/// inBones: where the mesh's bones are now, or the one place of a mesh without bones
void					CutMesh(const Mesh &inMesh, const std::vector<Pose> &inBones, const DecalProjector &inProjector, std::vector<DecalVertex> &outVertices);
