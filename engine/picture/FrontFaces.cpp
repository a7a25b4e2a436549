#include "engine/picture/FrontFaces.h"

static constexpr Row cAlwaysSeen{ 0, 0, 0, 1 };

static Row GetPlane(const Vec3 &inA, const Vec3 &inB, const Vec3 &inC)
{
	const Vec3 normal = (inB - inA).Cross(inC - inA);
	return { normal.x, normal.y, normal.z, -normal.Dot(inA) };
}

FrontFaces::FrontFaces(const Mesh &inMesh)
{
	const bool hasBones = inMesh.m_Bones.size() == inMesh.m_Positions.size();
	const size_t numTriangles = (inMesh.m_Indices.size() + inMesh.m_IndicesFromAfar.size()) / 3;
	m_Planes.reserve(numTriangles);
	if (hasBones) m_Bones.reserve(numTriangles);
	for (const std::vector<uint32_t> *indices : { &inMesh.m_Indices, &inMesh.m_IndicesFromAfar })
		for (size_t i = 0; i + 2 < indices->size(); i += 3)
		{
			const uint32_t a = (*indices)[i], b = (*indices)[i + 1], c = (*indices)[i + 2];
			const bool isRigid = !hasBones || (inMesh.m_Bones[a] == inMesh.m_Bones[b] && inMesh.m_Bones[b] == inMesh.m_Bones[c]);
			m_Planes.push_back(isRigid? GetPlane(inMesh.m_Positions[a], inMesh.m_Positions[b], inMesh.m_Positions[c]) : cAlwaysSeen);
			if (hasBones) m_Bones.push_back(std::min(inMesh.m_Bones[a], uint8_t(DrawCall::cMaxBones - 1)));
		}
}

/// Converts a point from world space into a mesh's space. inRows is the matrix for the opposite way, from the mesh's space into world space
static Row ToMeshSpace(const Row *inRows, const Row &inPoint)
{
	static constexpr float cLeast = 1e-20f;									// Replaces a size of 0, which the bones of lost limbs and flattened things have
	const Vec3 x{ inRows[0].x, inRows[0].y, inRows[0].z }, y{ inRows[1].x, inRows[1].y, inRows[1].z }, z{ inRows[2].x, inRows[2].y, inRows[2].z };
	const Vec3 from{ inPoint.x - inRows[0].w, inPoint.y - inRows[1].w, inPoint.z - inRows[2].w };
	const Vec3 yz = y.Cross(z);
	const float size = x.Dot(yz);
	const Vec3 at = (yz * from.x + z.Cross(x) * from.y + x.Cross(y) * from.z) / (size != 0? size : cLeast);
	return { at.x, at.y, at.z, 1 };
}

std::span<const uint32_t> FrontFaces::Find(const DrawCall &inCall, std::span<const Mesh::Part> inRanges, const Row &inEye) const
{
	static std::vector<uint32_t> sFound;
	Row eyes[DrawCall::cMaxBones] = { };
	const bool hasBones = inCall.m_IsSkinned && !m_Bones.empty();
	for (int i = 0; i < inCall.m_NumBones; ++i) eyes[i] = ToMeshSpace(inCall.m_Bones + i * 3, inEye);

	size_t most = 0;
	for (const Mesh::Part &range : inRanges) most += range.m_NumIndices;
	if (sFound.size() < most) sFound.resize(most);
	uint32_t *end = sFound.data();
	const Mesh &mesh = *inCall.m_Mesh;
	const uint32_t numNear = uint32_t(mesh.m_Indices.size());
	for (const Mesh::Part &range : inRanges)
	{
		const uint32_t first = range.m_FirstIndex;
		const uint32_t *corners = first < numNear? &mesh.m_Indices[first] : &mesh.m_IndicesFromAfar[first - numNear];
		for (uint32_t i = first / 3; i < (first + range.m_NumIndices) / 3; ++i, corners += 3)
		{
			const Row &plane = m_Planes[i], &eye = eyes[hasBones? m_Bones[i] : 0];
			std::copy_n(corners, 3, end);
			end += plane.x * eye.x + plane.y * eye.y + plane.z * eye.z + plane.w > 0? 3 : 0;
		}
	}
	return { sFound.data(), end };
}
