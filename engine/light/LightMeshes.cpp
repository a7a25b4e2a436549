#include "engine/light/LightMeshes.h"
#include "engine/core/World.h"
#include "engine/light/LightGroup.h"
#include "engine/picture/Device.h"
#include <span>

template <class T> static void AddCorners(std::vector<T> &ioTo, const std::vector<T> &inFrom, const std::vector<uint32_t> &inSources)
{
	if (!inFrom.empty())
		for (uint32_t source : inSources) ioTo.push_back(inFrom[source]);
}

/// Tangents take up to 25 MB in a level, and only relief needs them
static bool HasTangents(const Mesh &inMesh) { return !inMesh.m_Tangents.empty() && LightStage::ShowsRelief(); }

/// Decals and colliders need no tangents, texture coordinates or colours
enum class EStreams { All, ForDecals };

/// Streams that grow by doubling would touch twice the memory. All pieces have the same streams
static Res<Mesh> MakeMeshFor(std::span<const LightStage::Piece *const> inPieces, EStreams inStreams)
{
	size_t numVertices = 0, numIndices = 0;
	for (const LightStage::Piece *piece : inPieces)
	{
		numVertices += piece->m_Sources.size();
		numIndices += piece->m_Indices.size();
	}
	const Mesh &old = *inPieces[0]->m_Renderer->m_Mesh;
	const Res<Mesh> mesh = new Mesh;
	mesh->m_Indices.reserve(numIndices);
	mesh->m_Positions.reserve(numVertices);
	mesh->m_Normals.reserve(numVertices);
	mesh->m_LightUVs.reserve(numVertices);
	if (inStreams == EStreams::ForDecals) return mesh;
	if (HasTangents(old)) mesh->m_Tangents.reserve(numVertices);
	if (!old.m_UVs.empty()) mesh->m_UVs.reserve(numVertices);
	if (!old.m_Colors.empty()) mesh->m_Colors.reserve(numVertices);
	return mesh;
}

/// A copy of the renderer's mesh with its places in the light map
static Res<Mesh> MakeLitMesh(std::span<const LightStage::Piece *const> inPieces, EStreams inStreams)
{
	const Renderer &renderer = *inPieces[0]->m_Renderer;
	const Pose &pose = renderer.GetObject().GetPose();
	const bool isMirrored = pose.m_Scale.x * pose.m_Scale.y * pose.m_Scale.z < 0;
	const Mesh &old = *renderer.m_Mesh;
	const Res<Mesh> mesh = MakeMeshFor(inPieces, inStreams);
	for (const LightStage::Piece *part : inPieces)
	{
		const LightStage::Piece &piece = *part;
		const uint32_t first = uint32_t(mesh->m_Positions.size());
		mesh->m_Parts.push_back({ uint32_t(mesh->m_Indices.size()), uint32_t(piece.m_Indices.size()), piece.m_HasCornerLight });
		for (size_t k = 0; k < piece.m_Indices.size(); ++k) mesh->m_Indices.push_back(first + piece.m_Indices[isMirrored? k / 3 * 3 + 2 - k % 3 : k]);
		AddCorners(mesh->m_Positions, old.m_Positions, piece.m_Sources);
		AddCorners(mesh->m_Normals, old.m_Normals, piece.m_Sources);
		mesh->m_LightUVs.insert(mesh->m_LightUVs.end(), piece.m_LightUVs.begin(), piece.m_LightUVs.end());
		if (inStreams == EStreams::ForDecals) continue;
		if (HasTangents(old)) AddCorners(mesh->m_Tangents, old.m_Tangents, piece.m_Sources);
		AddCorners(mesh->m_UVs, old.m_UVs, piece.m_Sources);
		AddCorners(mesh->m_Colors, old.m_Colors, piece.m_Sources);
	}
	mesh->MarkChanged();
	return mesh;
}

LightMeshes::Key LightMeshes::GetKey(const LightStage::Piece &inPiece)
{
	const Renderer &renderer = *inPiece.m_Renderer;
	const Mesh &mesh = *renderer.m_Mesh;
	const int streams = !mesh.m_Colors.empty() | !mesh.m_UVs.empty() << 1 | HasTangents(mesh) << 2;
	return { inPiece.m_Sheet, inPiece.m_Surface, renderer.GetObject().GetLayer(), streams, inPiece.m_HasCornerLight };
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
	if (HasTangents(old))
		for (uint32_t source : inPiece.m_Sources) ioMesh.m_Tangents.push_back((pose.m_Rotation * (pose.m_Scale * old.m_Tangents[source])).GetNormalized());
	AddCorners(ioMesh.m_UVs, old.m_UVs, inPiece.m_Sources);
	AddCorners(ioMesh.m_Colors, old.m_Colors, inPiece.m_Sources);
}

/// True for renderers that can't be joined: doors move, lamps of a group go out, and what reaches into two rooms is seen from both
static bool StaysAlone(const LightStage &inStage, const LightStage::Piece &inPiece)
{
	const SceneObject &object = inPiece.m_Renderer->GetObject();
	if (object.GetAbove<KeepsLight>() != nullptr || !inStage.IsInside(*inPiece.m_Renderer, inPiece.m_Sheet)) return true;
	if (inPiece.m_Group == 0) return false;
	for (const Res<Material> &material : inPiece.m_Renderer->m_Materials)
		if (material && (inStage.IsGlowing(*material) || LightGroup::Dims(*material))) return true;
	return false;
}

void LightMeshes::ShowJoined(const LightStage &inStage, const std::vector<int> &inLightMaps) const
{
	std::vector<SceneObject *> parents(inStage.m_Sheets.size());
	for (const auto &[key, mesh] : m_Joined)
	{
		if (Picture::IsOpen()) Device::Upload(*mesh);						// Later it would make a frame wait and leave holes in memory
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
		MeshRenderer &renderer = object.Add<MeshRenderer>();
		renderer.m_Mesh = mesh;
		renderer.m_Materials = { surface.m_Material };
		renderer.m_LightMap = surface.m_IsLit? inLightMaps[key.m_Sheet] : -1;
		renderer.m_IsStatic = true;
		object.SetActive(true);												// Activated only now, so that its renderer starts with these values
	}
}

/// Numbers the cubes so that neighbours get numbers close to each other
static uint32_t GetCube(const Vec3 &inPoint, float inSize)
{
	uint32_t number = 0;
	for (int axis = 0; axis < 3; ++axis)
	{
		const uint32_t place = uint32_t(std::clamp(int(std::floor(inPoint[axis] / inSize)) + 512, 0, 1023));
		for (int bit = 0; bit < 10; ++bit) number |= (place >> bit & 1) << (bit * 3 + axis);
	}
	return number;
}

/// Puts triangles together that lie in the same cube of this size, so that clusters are compact
static void SortByPlace(Mesh &ioMesh, float inSize)
{
	struct Triangle { uint32_t m_Cube, m_Corners[3]; };
	std::vector<Triangle> triangles(ioMesh.m_Indices.size() / 3);
	for (size_t i = 0; i < triangles.size(); ++i)
	{
		Triangle &triangle = triangles[i];
		std::copy_n(&ioMesh.m_Indices[i * 3], 3, triangle.m_Corners);
		Vec3 sum;
		for (const uint32_t corner : triangle.m_Corners) sum += ioMesh.m_Positions[corner];
		triangle.m_Cube = GetCube(sum / 3, inSize);
	}
	std::ranges::stable_sort(triangles, { }, &Triangle::m_Cube);
	for (size_t i = 0; i < triangles.size(); ++i) std::copy_n(triangles[i].m_Corners, 3, &ioMesh.m_Indices[i * 3]);
}

template <class T> static void Reorder(std::vector<T> &ioStream, const std::vector<uint32_t> &inSources)
{
	if (ioStream.empty()) return;
	std::vector<T> ordered;
	ordered.reserve(inSources.size());
	for (const uint32_t source : inSources) ordered.push_back(ioStream[source]);
	ioStream = std::move(ordered);
}

/// Puts vertices in the order in which triangles use them. A software renderer remembers only the last few
static void SortVertices(Mesh &ioMesh)
{
	static constexpr uint32_t cUnknown = ~0u;
	std::vector<uint32_t> places(ioMesh.m_Positions.size(), cUnknown), sources;
	sources.reserve(places.size());
	for (uint32_t &index : ioMesh.m_Indices)
	{
		uint32_t &place = places[index];
		if (place == cUnknown)
		{
			place = uint32_t(sources.size());
			sources.push_back(index);
		}
		index = place;
	}
	Reorder(ioMesh.m_Positions, sources);
	Reorder(ioMesh.m_Normals, sources);
	Reorder(ioMesh.m_Tangents, sources);
	Reorder(ioMesh.m_UVs, sources);
	Reorder(ioMesh.m_LightUVs, sources);
	Reorder(ioMesh.m_Colors, sources);
}

void LightMeshes::Build(const LightStage &inStage)
{
	static constexpr float cClusterSize = 3;
	using Pieces = std::vector<const LightStage::Piece *>;
	std::vector<Pieces> byRenderer;
	for (const LightStage::Piece &piece : inStage.m_Pieces)
	{
		if (inStage.m_Sheets[piece.m_Sheet].m_Kind == LightStage::Sheet::EKind::Guest) continue;
		if (piece.m_Part == 0) byRenderer.emplace_back();
		byRenderer.back().push_back(&piece);
	}

	std::map<Key, Pieces> alike;
	for (const Pieces &pieces : byRenderer)
	{
		const bool isJoined = !StaysAlone(inStage, *pieces[0]);
		m_Copies.push_back({ pieces[0]->m_Renderer, MakeLitMesh(pieces, isJoined? EStreams::ForDecals : EStreams::All), pieces[0]->m_Sheet, isJoined });
		for (const LightStage::Piece *piece : pieces)
			if (isJoined && !piece->m_Indices.empty()) alike[GetKey(*piece)].push_back(piece);
	}

	for (const auto &[key, pieces] : alike)
	{
		Mesh &mesh = *(m_Joined[key] = MakeMeshFor(pieces, EStreams::All));
		mesh.m_IsOnlyDrawn = true;
		for (const LightStage::Piece *piece : pieces) Join(*piece, mesh);
		SortByPlace(mesh, cClusterSize);
		SortVertices(mesh);
		mesh.m_Parts = { { 0, uint32_t(mesh.m_Indices.size()), key.m_HasCornerLight } };
		mesh.MarkChanged();
		mesh.ComputeClusters(cClusterSize);
	}
}

void LightMeshes::Show(const LightStage &inStage, const std::vector<int> &inLightMaps) const
{
	for (const LitCopy &copy : m_Copies)
	{
		copy.m_Renderer->m_Mesh = copy.m_Mesh;
		copy.m_Renderer->m_LightMap = inLightMaps[copy.m_Sheet];
		if (copy.m_IsJoined) copy.m_Renderer->SetEnabled(false);
	}
	ShowJoined(inStage, inLightMaps);
}
