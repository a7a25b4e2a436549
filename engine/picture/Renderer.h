#pragma once
#include "engine/core/SceneObject.h"
#include "engine/picture/Material.h"
#include "engine/picture/Mesh.h"

/// Draws a mesh where its object is, for the cameras that see the object's layer
class Renderer : public Component
{
public:
	FIELD(Res<Mesh>, m_Mesh);												///< At run time use SetMesh
	FIELD(std::vector<Res<Material>>, m_Materials);							///< One per part of the mesh; the last serves all further ones. At run time use SetMaterial
	FIELD(int, m_LightMap, -1);												///< Place in the table of light maps
	FIELD(bool, m_CastsShadow, true);

	void				SetMesh(const Res<Mesh> &inMesh);
	const Res<Material> & GetMaterial(int inPart = 0) const;
	void				SetMaterial(const Res<Material> &inMaterial, int inPart = 0);
	Material &			GetOwnMaterial(int inPart = 0);						///< Copied at the first call, so that changes show here only
	virtual Bounds		GetBounds() const;									///< In the world, also while disabled

protected:
	friend class Backend;
	void				OnEnabled() override								{ MarkChanged(); }
	void				OnDisabled() override								{ MarkChanged(); }
	void				MarkChanged();										///< The backend looks at it anew before the next picture. Call it after writing to fields of a live one

	uint32_t			m_OwnMaterials = 0;									///< Bit per part
	bool				m_IsListedChanged = false;
	std::shared_ptr<void> m_Drawn;
};

class MeshRenderer final : public Renderer { };

/// Its vertices follow other objects: figures drawn in one to three calls
class SkinnedRenderer final : public Renderer
{
public:
	FIELD(std::vector<Ref<SceneObject>>, m_Bones);

	Bounds				GetBounds() const override;
};
