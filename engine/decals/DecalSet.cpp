#include "engine/decals/DecalSet.h"
#include "engine/core/World.h"
#include <numeric>

COMPONENT(DecalSet);

static std::vector<DecalSet *> sSets;

void DecalSet::OnCreated()
{
	GetObject().SetPose({ });
	m_Mesh = new Mesh;
	m_Renderer = &GetObject().Add<MeshRenderer>();
	m_Renderer->m_CastsShadow = false;
	m_Renderer->SetMaterial(m_Material);
	m_Renderer->SetMesh(m_Mesh);
}

void DecalSet::OnEnabled() { sSets.push_back(this); }
void DecalSet::OnDisabled() { std::erase(sSets, this); }
void DecalSet::OnDestroyed() { if (m_Renderer) World::Destroy(*m_Renderer); }

// ---- Placing and removing

bool DecalSet::Place(const DecalProjector &inProjector, const Renderer &inOn)
{
	if (!inOn.m_Mesh) return false;
	const auto *const figure = dynamic_cast<const SkinnedRenderer *>(&inOn);
	return Place(inProjector, *inOn.m_Mesh, figure != nullptr && !figure->m_Bones.empty()? figure->m_Bones : std::vector<Ref<SceneObject>>{ &inOn.GetObject() });
}

bool DecalSet::Place(const DecalProjector &inProjector, SceneObject &inOn, const Mesh &inMesh) { return Place(inProjector, inMesh, { &inOn }); }

static Pose GetPlace(const SceneObject &inBearer)
{
	Pose place = inBearer.GetPose();
	if (!inBearer.IsActive()) place.m_Scale = { };							// Shrinks its decals to nothing until it is back
	return place;
}

bool DecalSet::Place(const DecalProjector &inProjector, const Mesh &inMesh, std::vector<Ref<SceneObject>> inBearers)
{
	std::vector<Pose> places;
	for (const Ref<SceneObject> &bearer : inBearers) places.push_back(bearer? GetPlace(*bearer) : Pose());
	static std::vector<DecalVertex> vertices;
	vertices.clear();
	CutMesh(inMesh, places, inProjector, vertices);
	if (vertices.empty()) return false;

	const DecalPicture picture = m_Pictures.empty()? DecalPicture() : m_Pictures[size_t(inProjector.m_Picture) % m_Pictures.size()];
	const Vec3 along = inProjector.m_Rotation * cRight;
	for (const DecalVertex &vertex : vertices)
	{
		const Pose &place = places[vertex.m_Bone];
		const Quat back = place.m_Rotation.GetInverse();
		m_Anchors.push_back({ place.ToLocal(vertex.m_Position), back * vertex.m_Normal, back * along, vertex.m_Bone });
		m_Mesh->m_UVs.push_back(picture.m_From + (picture.m_To - picture.m_From) * vertex.m_UV);
		m_Mesh->m_LightUVs.push_back(vertex.m_LightUV);
	}
	Decal &decal = m_Decals.emplace_back();
	decal.m_Projector = inProjector;
	decal.m_FirstVertex = uint32_t(m_Anchors.size() - vertices.size());
	decal.m_NumVertices = uint32_t(vertices.size());
	decal.m_Bearers = std::move(inBearers);
	decal.m_Places = std::move(places);
	m_Mesh->m_Colors.resize(m_Anchors.size(), ~0u);
	Resize();
	WriteVertices(decal);
	m_Mesh->MarkChanged();
	return true;
}

/// What follows from the number of vertices alone
void DecalSet::Resize()
{
	const size_t count = m_Anchors.size();
	m_Mesh->m_Positions.resize(count);
	m_Mesh->m_Normals.resize(count);
	m_Mesh->m_Tangents.resize(count);
	m_Mesh->m_Indices.resize(count);
	std::iota(m_Mesh->m_Indices.begin(), m_Mesh->m_Indices.end(), 0);
	m_Mesh->m_Parts.assign(1, { 0, uint32_t(count) });
}

void DecalSet::Remove(size_t inDecal)
{
	const uint32_t first = m_Decals[inDecal].m_FirstVertex, count = m_Decals[inDecal].m_NumVertices;
	auto erase = [first, count](auto &ioStream) { ioStream.erase(ioStream.begin() + first, ioStream.begin() + first + count); };
	erase(m_Anchors);
	erase(m_Mesh->m_Positions);
	erase(m_Mesh->m_Normals);
	erase(m_Mesh->m_Tangents);
	erase(m_Mesh->m_UVs);
	erase(m_Mesh->m_LightUVs);
	erase(m_Mesh->m_Colors);
	Resize();
	m_Mesh->MarkChanged();
	m_Decals.erase(m_Decals.begin() + ptrdiff_t(inDecal));
	for (size_t i = inDecal; i < m_Decals.size(); ++i) m_Decals[i].m_FirstVertex -= count;
}

void DecalSet::SetColor(size_t inDecal, const Color &inColor)
{
	const Decal &decal = m_Decals[inDecal];
	std::fill_n(m_Mesh->m_Colors.begin() + decal.m_FirstVertex, decal.m_NumVertices, inColor.Pack());
	m_Mesh->MarkChanged();
}

// ---- Following what they lie on

void DecalSet::WriteVertices(const Decal &inDecal)
{
	for (uint32_t i = inDecal.m_FirstVertex; i < inDecal.m_FirstVertex + inDecal.m_NumVertices; ++i)
	{
		const Anchor &anchor = m_Anchors[i];
		const Pose &place = inDecal.m_Places[anchor.m_Bearer];
		m_Mesh->m_Positions[i] = place * anchor.m_Position;
		m_Mesh->m_Normals[i] = place.m_Rotation * anchor.m_Normal;
		m_Mesh->m_Tangents[i] = place.m_Rotation * anchor.m_Tangent;
	}
}

void DecalSet::Follow()
{
	bool hasMoved = false;
	for (size_t i = m_Decals.size(); i-- > 0; )
	{
		Decal &decal = m_Decals[i];
		if (!decal.m_Bearers[m_Anchors[decal.m_FirstVertex].m_Bearer]) { Remove(i); continue; }
		bool isOld = false;
		for (size_t k = 0; k < decal.m_Bearers.size(); ++k)
			if (const SceneObject *const bearer = decal.m_Bearers[k].Get())
				if (const Pose place = GetPlace(*bearer); !(place == decal.m_Places[k]))
				{
					decal.m_Places[k] = place;
					isOld = true;
				}
		if (isOld) WriteVertices(decal);
		hasMoved |= isOld;
	}
	if (hasMoved) m_Mesh->MarkChanged();
}

static const bool sIsAdded = AddFacility(EMoment::Batches, []() { for (DecalSet *set : sSets) set->Follow(); });
