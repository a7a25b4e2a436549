#include "game/core/components/LineRenderer2.h"
#include "engine/core/SceneObject.h"
#include "engine/picture/Renderer.h"

COMPONENT(LineRenderer2);

void LineRenderer2::OnCreated()
{
	m_Mesh = new Mesh;
	m_Mesh->m_Indices.clear();
	m_Mesh->m_Parts.clear();
	SetVertexCount(0);
	if (MeshRenderer *const renderer = GetObject().Get<MeshRenderer>()) renderer->SetMesh(m_Mesh);
}

void LineRenderer2::SetVertexCount(int inCount)
{
	static constexpr int cMostPoints = 32767;
	const size_t count = size_t(std::clamp(inCount, 0, cMostPoints));
	m_Points.resize(count);
	m_Mesh->m_Positions.assign(2 * count, { });
	m_Mesh->m_Normals.assign(2 * count, { });
	m_Mesh->m_Colors.assign(2 * count, 0);
	m_Indices.clear();
	m_UVs.clear();
	for (size_t i = 0; i < 2 * count; ++i)
	{
		m_Indices.push_back(int(i));
		m_UVs.push_back({ GetPart(i / 2), float(i % 2) });
	}
}

void LineRenderer2::SetWidth(float inStartWidth, float inEndWidth)
{
	for (size_t i = 0; i < m_Points.size(); ++i) m_Points[i].width = Lerp(inStartWidth, inEndWidth, GetPart(i));
}

void LineRenderer2::SetColor(const Color &inStartColor, const Color &inEndColor)
{
	for (size_t i = 0; i < m_Points.size(); ++i) m_Points[i].color = Lerp(inStartColor, inEndColor, GetPart(i));
}
