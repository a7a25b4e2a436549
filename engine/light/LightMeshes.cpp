#include "engine/light/LightMeshes.h"
#include "engine/core/World.h"
#include "engine/light/LightGroup.h"
#include <map>

template <class T> static void AddCorners(std::vector<T> &ioTo, const std::vector<T> &inFrom, const std::vector<uint32_t> &inSources)
{
	if (!inFrom.empty())
		for (uint32_t source : inSources) ioTo.push_back(inFrom[source]);
}

/// A copy of the renderer's mesh with its places in the light map
static Res<Mesh> MakeLitMesh(const LightStage &inStage, size_t inBegin, size_t inEnd)
{
	const Renderer &renderer = *inStage.m_Pieces[inBegin].m_Renderer;
	const Pose &pose = renderer.GetObject().GetPose();
	const bool isMirrored = pose.m_Scale.x * pose.m_Scale.y * pose.m_Scale.z < 0;
	const Mesh &old = *renderer.m_Mesh;
	const Res<Mesh> mesh = new Mesh;
	for (size_t i = inBegin; i < inEnd; ++i)
	{
		const LightStage::Piece &piece = inStage.m_Pieces[i];
		const uint32_t first = uint32_t(mesh->m_Positions.size());
		mesh->m_Parts.push_back({ uint32_t(mesh->m_Indices.size()), uint32_t(piece.m_Indices.size()) });
		for (size_t k = 0; k < piece.m_Indices.size(); ++k) mesh->m_Indices.push_back(first + piece.m_Indices[isMirrored? k / 3 * 3 + 2 - k % 3 : k]);
		AddCorners(mesh->m_Positions, old.m_Positions, piece.m_Sources);
		AddCorners(mesh->m_Normals, old.m_Normals, piece.m_Sources);
		AddCorners(mesh->m_Tangents, old.m_Tangents, piece.m_Sources);
		AddCorners(mesh->m_UVs, old.m_UVs, piece.m_Sources);
		AddCorners(mesh->m_Colors, old.m_Colors, piece.m_Sources);
		mesh->m_LightUVs.insert(mesh->m_LightUVs.end(), piece.m_LightUVs.begin(), piece.m_LightUVs.end());
	}
	mesh->MarkChanged();
	return mesh;
}

namespace
{
	/// What can be drawn at once
	struct Key
	{
		auto operator <=> (const Key &) const = default;

		int m_Sheet, m_Surface, m_Layer, m_Streams;							///< Meshes without colours are cheaper
		int m_X, m_Z;														///< Long rooms are drawn in blocks, the nearest first
	};
}

static Key GetKey(const LightStage &inStage, const LightStage::Piece &inPiece)
{
	static constexpr float cBlock = 24;
	const Renderer &renderer = *inPiece.m_Renderer;
	const Mesh &mesh = *renderer.m_Mesh;
	const Vec3 way = renderer.GetBounds().GetCenter() - inStage.m_Sheets[inPiece.m_Sheet].m_Room->GetBounds().m_Min;
	return { inPiece.m_Sheet, inPiece.m_Surface, renderer.GetObject().GetLayer(), !mesh.m_Colors.empty() | !mesh.m_UVs.empty() << 1 | !mesh.m_Tangents.empty() << 2, int(way.x / cBlock), int(way.z / cBlock) };
}

static void Join(const LightStage::Piece &inPiece, Mesh &ioMesh)
{
	const Mesh &old = *inPiece.m_Renderer->m_Mesh;
	const Pose &pose = inPiece.m_Renderer->GetObject().GetPose();
	const uint32_t first = uint32_t(ioMesh.m_Positions.size());
	for (uint32_t index : inPiece.m_Indices) ioMesh.m_Indices.push_back(first + index);
	ioMesh.m_Positions.insert(ioMesh.m_Positions.end(), inPiece.m_Positions.begin(), inPiece.m_Positions.end());
	ioMesh.m_Normals.insert(ioMesh.m_Normals.end(), inPiece.m_Normals.begin(), inPiece.m_Normals.end());
	ioMesh.m_LightUVs.insert(ioMesh.m_LightUVs.end(), inPiece.m_LightUVs.begin(), inPiece.m_LightUVs.end());
	if (!old.m_Tangents.empty())
		for (uint32_t source : inPiece.m_Sources) ioMesh.m_Tangents.push_back((pose.m_Rotation * (pose.m_Scale * old.m_Tangents[source])).GetNormalized());
	AddCorners(ioMesh.m_UVs, old.m_UVs, inPiece.m_Sources);
	AddCorners(ioMesh.m_Colors, old.m_Colors, inPiece.m_Sources);
}

/// Doors move, the lamps of a group go out, and what reaches into two rooms is seen from both
static bool StaysAlone(const LightStage &inStage, const LightStage::Piece &inPiece)
{
	const SceneObject &object = inPiece.m_Renderer->GetObject();
	if (object.GetAbove<KeepsLight>() != nullptr || !inStage.IsInside(*inPiece.m_Renderer, inPiece.m_Sheet)) return true;
	if (inPiece.m_Group == 0) return false;
	for (const Res<Material> &material : inPiece.m_Renderer->m_Materials)
		if (material && (inStage.IsGlowing(*material) || LightGroup::Dims(*material))) return true;
	return false;
}

static void AddJoined(const LightStage &inStage, const std::map<Key, Res<Mesh>> &inMeshes, const std::vector<int> &inLightMaps)
{
	std::vector<SceneObject *> parents(inStage.m_Sheets.size());
	for (const auto &[key, mesh] : inMeshes)
	{
		SceneObject *&parent = parents[key.m_Sheet];
		if (parent == nullptr)
		{
			parent = &World::Create("Joined", &inStage.m_Sheets[key.m_Sheet].m_Room->GetObject());
			parent->SetPose({ });
		}
		const LightStage::Surface &surface = inStage.m_Surfaces[key.m_Surface];
		const std::string &path = surface.m_Material->GetPath();
		SceneObject &object = World::Create(path.empty()? "Surface" : path.substr(path.rfind('/') + 1), parent);
		object.SetLayer(key.m_Layer);
		object.SetActive(false);
		mesh->MarkChanged();
		MeshRenderer &renderer = object.Add<MeshRenderer>();
		renderer.m_Mesh = mesh;
		renderer.m_Materials = { surface.m_Material };
		renderer.m_LightMap = surface.m_IsLit? inLightMaps[key.m_Sheet] : -1;
		renderer.m_IsStatic = true;
		object.SetActive(true);												// The picture takes it as it is now
	}
}

void ShowLit(LightStage &ioStage, const std::vector<int> &inLightMaps)
{
	std::map<Key, Res<Mesh>> joined;
	std::vector<LightStage::Piece> &pieces = ioStage.m_Pieces;
	for (size_t begin = 0, end; begin < pieces.size(); begin = end)
	{
		Renderer &renderer = *pieces[begin].m_Renderer;
		end = begin + 1;
		if (ioStage.m_Sheets[pieces[begin].m_Sheet].m_Kind == LightStage::Sheet::EKind::Guest) continue;
		const bool isAlone = StaysAlone(ioStage, pieces[begin]);
		for (end = begin; end < pieces.size() && pieces[end].m_Renderer == &renderer; ++end)
			if (!isAlone && !pieces[end].m_Indices.empty())
			{
				Res<Mesh> &mesh = joined[GetKey(ioStage, pieces[end])];
				if (!mesh) mesh = new Mesh;
				Join(pieces[end], *mesh);
			}
		renderer.m_Mesh = MakeLitMesh(ioStage, begin, end);
		renderer.m_LightMap = inLightMaps[pieces[begin].m_Sheet];
		if (!isAlone) renderer.SetEnabled(false);
	}
	AddJoined(ioStage, joined, inLightMaps);
}
