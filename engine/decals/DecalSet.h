#pragma once
#include "engine/core/SceneObject.h"
#include "engine/decals/MeshCutter.h"
#include "engine/picture/Renderer.h"

/// A part of a texture, from 0 to 1, counted from its upper left
struct DecalPicture
{
	FIELD(Vec2, m_From, 0, 0);
	FIELD(Vec2, m_To, 1, 1);
};

/// Decals that share a material and are drawn at once: blood, holes, burns. Each moves with what it lies on and ends with it.
/// The set puts its object to the world's origin and adds the renderers that show them
class DecalSet : public Component
{
public:
	FIELD(Res<Material>, m_Material);
	FIELD(std::vector<DecalPicture>, m_Pictures);							///< None: the whole texture is one

	struct Decal
	{
		DecalProjector	m_Projector;										///< As it was when it was placed
		uint32_t		m_FirstVertex, m_NumVertices;						///< Its range in the mesh
		int				m_LightMap = -1;									///< Of what it lies on

	private:
		friend class DecalSet;
		std::vector<Ref<SceneObject>> m_Bearers;							///< An object, or the bones of a figure
		std::vector<Pose> m_Places;											///< Where they were when the vertices were written
	};

	bool				Place(const DecalProjector &inProjector, const Renderer &inOn);	///< False when nothing to be seen lies in the box
	bool				Place(const DecalProjector &inProjector, SceneObject &inOn, const Mesh &inMesh);
	void				Remove(size_t inDecal);								///< Who wants no more than so many removes the first one
	void				SetColor(size_t inDecal, const Color &inColor);		///< White at first
	const std::vector<Decal> &GetDecals() const								{ return m_Decals; }	///< The oldest first
	const Mesh &		GetMesh() const										{ return *m_Mesh; }		///< Of all of them, in the world
	void				Follow();											///< Once a frame

private:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnDisabled() override;
	void				OnDestroyed() override;
	bool				Place(const DecalProjector &inProjector, const Mesh &inMesh, std::vector<Ref<SceneObject>> inBearers, int inLightMap = -1);
	void				MarkChanged()										{ m_Mesh->MarkChanged(); m_IsShown = false; }
	void				Show();
	MeshRenderer &		GetRenderer(int inLightMap);
	void				Resize();
	void				WriteVertices(const Decal &inDecal);

	struct Anchor { Vec3 m_Position, m_Normal, m_Tangent; int m_Bearer; };	///< A vertex, in the space of what it lies on

	Res<Mesh>			m_Mesh;
	std::vector<Ref<MeshRenderer>> m_Renderers;								///< One for each light map
	bool				m_IsShown = true;									///< They show the mesh as it is now
	std::vector<Anchor>	m_Anchors;
	std::vector<Decal>	m_Decals;
};
