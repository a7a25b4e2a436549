#include "engine/particles/EffectBatch.h"
#include "engine/core/World.h"
#include <utility>

static std::vector<std::unique_ptr<EffectBatch>> sBatches;

EffectBatch &EffectBatch::Get(const Res<Material> &inMaterial, int inLayer)
{
	for (const auto &batch : sBatches)
		if (batch->m_Batch.m_Material == inMaterial && batch->m_Batch.m_Layer == inLayer) return *batch;
	EffectBatch &batch = *sBatches.emplace_back(new EffectBatch);
	batch.m_Batch.m_Material = inMaterial;
	batch.m_Batch.m_Layer = inLayer;
	return batch;
}

void EffectBatch::BeginFrame() { for (const auto &batch : sBatches) batch->m_NumQuads = 0; }

void EffectBatch::Reserve(size_t inNumQuads)
{
	Mesh &mesh = *m_Batch.m_Mesh;
	const size_t corners = (m_NumQuads + inNumQuads) * 4;
	if (mesh.m_Positions.size() >= corners) return;
	mesh.m_Positions.resize(corners);
	mesh.m_UVs.resize(corners);
	mesh.m_Colors.resize(corners);
}

void EffectBatch::AddQuad(const Edge &inLeft, const Edge &inRight)
{
	Mesh &mesh = *m_Batch.m_Mesh;
	const size_t at = m_NumQuads++ * 4;
	Vec3 *const positions = &mesh.m_Positions[at];
	Vec2 *const uvs = &mesh.m_UVs[at];
	uint32_t *const colors = &mesh.m_Colors[at];
	positions[0] = inLeft.m_Low;	uvs[0] = { inLeft.m_U, 1 };		colors[0] = inLeft.m_Color;
	positions[1] = inLeft.m_High;	uvs[1] = { inLeft.m_U, 0 };		colors[1] = inLeft.m_Color;
	positions[2] = inRight.m_High;	uvs[2] = { inRight.m_U, 0 };	colors[2] = inRight.m_Color;
	positions[3] = inRight.m_Low;	uvs[3] = { inRight.m_U, 1 };	colors[3] = inRight.m_Color;
}

void EffectBatch::EndFrame()
{
	for (const auto &batch : sBatches)
	{
		const size_t quads = batch->m_NumQuads;
		const bool wasVisible = std::exchange(batch->m_Batch.m_IsVisible, quads > 0);
		if (quads == 0 && !wasVisible) continue;
		Mesh &mesh = *batch->m_Batch.m_Mesh;
		mesh.m_Positions.resize(quads * 4);
		mesh.m_UVs.resize(quads * 4);
		mesh.m_Colors.resize(quads * 4);
		for (uint32_t at = uint32_t(mesh.m_Indices.size() / 6 * 4); at < quads * 4; at += 4)
			mesh.m_Indices.insert(mesh.m_Indices.end(), { at, at + 1, at + 2, at, at + 2, at + 3 });
		mesh.m_Indices.resize(quads * 6);
		mesh.m_Parts.assign(1, { 0, uint32_t(quads * 6) });
		mesh.MarkChanged();
	}
}

static const bool sIsAdded = AddFacility(EMoment::SceneGone, []() { sBatches.clear(); }) && AddFacility(EMoment::Restart, []() { sBatches.clear(); });
