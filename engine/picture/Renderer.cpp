#include "engine/picture/Renderer.h"
#include "engine/picture/Scenery.h"

COMPONENT(MeshRenderer);
COMPONENT(SkinnedRenderer);
INTERFACE(Renderer);

void Renderer::OnEnabled() { Scenery::Add(*this); }
void Renderer::OnDisabled() { Scenery::Remove(*this); }

static std::vector<SkinnedRenderer *> sFigures;
const std::vector<SkinnedRenderer *> &SkinnedRenderer::GetAll() { return sFigures; }

void SkinnedRenderer::OnEnabled()
{
	Renderer::OnEnabled();
	sFigures.push_back(this);
}

void SkinnedRenderer::OnDisabled()
{
	Renderer::OnDisabled();
	std::erase(sFigures, this);
}

const Res<Material> &Renderer::GetMaterial(int inPart) const
{
	static const Res<Material> cNone;
	return m_Materials.empty()? cNone : m_Materials[std::min(size_t(inPart), m_Materials.size() - 1)];
}

void Renderer::SetMaterial(const Res<Material> &inMaterial, int inPart)
{
	if (m_Materials.size() <= size_t(inPart)) m_Materials.resize(inPart + 1, GetMaterial());
	m_Materials[inPart] = inMaterial;
	m_OwnMaterials &= ~(1u << inPart);
}

Material &Renderer::GetOwnMaterial(int inPart)
{
	if ((m_OwnMaterials >> inPart & 1) == 0)
	{
		const Res<Material> &shared = GetMaterial(inPart);
		SetMaterial(shared? new Material(*shared) : new Material, inPart);
		m_OwnMaterials |= 1u << inPart;
	}
	return *m_Materials[inPart];
}

Bounds Renderer::GetBounds() const
{
	const Pose &pose = GetObject().GetPose();
	if (m_Mesh && !m_Mesh->GetBounds().IsEmpty()) return m_Mesh->GetBounds().GetMoved(pose);
	return { pose.m_Position, pose.m_Position };
}

Bounds SkinnedRenderer::GetBounds() const
{
	Bounds bounds;
	if (m_Mesh)
		for (size_t i = 0; i < m_Bones.size(); ++i)
			if (const SceneObject *const bone = m_Bones[i].Get(); bone != nullptr)
				bounds.Add(m_Mesh->GetBoneBounds(i).GetMoved(bone->GetPose()));
	return bounds.IsEmpty()? Renderer::GetBounds() : bounds;
}
