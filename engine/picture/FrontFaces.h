#pragma once
#include "engine/picture/Device.h"

/// Finds the triangles of a mesh that turn their front to the eye, which are about half of them.
/// A graphics card does that by itself. A software renderer would first compute the vertices of all triangles, which takes most of its time
class FrontFaces
{
public:
	explicit			FrontFaces(const Mesh &inMesh);

	/// Returns the indices of those triangles in inRanges that turn their front to inEye, and of those that bend between two bones.
	/// The result is valid until the next call
	std::span<const uint32_t> Find(const DrawCall &inCall, std::span<const Mesh::Part> inRanges, const Row &inEye) const;

private:
	/// The plane of each triangle, also of those in m_IndicesFromAfar. Distances are positive on the front side
	std::vector<Row>	m_Planes;
	std::vector<uint8_t> m_Bones;											///< The bone of each triangle; empty for a mesh without bones
};
