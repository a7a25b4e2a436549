#include "game/script_layer/nodes/EffectNodes.h"
#include "engine/core/Log.h"
#include "engine/picture/ShaderVariants.h"
#include "game/script_layer/runtime/FlowGraph.h"
#include "game/weapons/archery/BowArrow.h"

void FlowMaterialNode::ShowCopies(bool (*inIsWanted)(const Material &))
{
	const bool isFirstUse = m_MaterialHolders.empty();
	for (Renderer *renderer : isFirstUse? GetOwner().GetAllBelow<Renderer>(EInactive::Include) : std::vector<Renderer *>())
	{
		// A missile that sticks in the object is used again later, so it must keep its own materials
		if (renderer->GetObject().GetAbove<StickingMissile>() != nullptr) continue;
		for (int index = 0; index < int(renderer->m_Materials.size()); ++index)
		{
			const Res<Material> &material = renderer->m_Materials[index];
			if (!material) Log::Error("Missing Material! (", GetOwner().GetName(), ")");
			else if (inIsWanted(*material)) m_MaterialHolders.push_back({ renderer, index, material, new Material(*material) });
		}
	}
	for (const MaterialHolder &holder : m_MaterialHolders)
		if (holder.m_Renderer) holder.m_Renderer->SetMaterial(holder.m_MaterialInstance, holder.m_MaterialIndex);
}

void FlowMaterialNode::ShowOriginals()
{
	for (const MaterialHolder &holder : m_MaterialHolders)
		if (holder.m_Renderer) holder.m_Renderer->SetMaterial(holder.m_MaterialOriginal, holder.m_MaterialIndex);
}

void FlowMaterialNode::SetColor(MaterialValue inValue, const Color &inColor)
{
	for (const MaterialHolder &holder : m_MaterialHolders) holder.m_MaterialInstance->SetColor(inValue, inColor);
}

void FlowAct_FlashShader::Flash(const Color &inColor, float inDuration, int inLoops)
{
	if (inLoops <= 0) return;
	ShowCopies([](const Material &) { return true; });
	auto tint = [this, inColor](float inPart) { SetColor(Material::cColor, Lerp(Color(), inColor, inPart)); };
	tint(0);
	m_Tweener.Stop();
	m_Tweener = RunTween(*this, tint, inDuration / float(inLoops), { .m_Ease = EEase::InOutCirc, .m_NumLoops = inLoops, .m_Loop = ELoop::Yoyo });
	if (inLoops % 2 == 0) m_Tweener.OnEnd(&m_Graph, [this]() { ShowOriginals(); });
}

static const MaterialValue cDissolve("_Dissolve"), cDissolveTexture("_DissolveTex"), cDissolveColor("_DissolveColor");

static bool CanDissolve(const Material &inMaterial) { return inMaterial.m_Blend == EBlend::Solid || inMaterial.m_Blend == EBlend::CutOut; }

static void MakeDissolve(Material &ioMaterial, const Res<Shader> &inShader, const Res<Texture> &inTexture, const Color &inColor)
{
	if (inShader) ioMaterial.SetShader(inShader);
	ioMaterial.SetTexture(cDissolveTexture, inTexture);
	ioMaterial.SetColor(cDissolveColor, inColor);
	ioMaterial.SetNumber(cDissolve, 1);
}

void FlowAct_DissolveBRDF::AddVariants(ShaderVariants &ioVariants, const SceneObject &inObject, const Res<Shader> &inShader, const Res<Texture> &inTexture)
{
	for (const Renderer *renderer : inObject.GetAllBelow<Renderer>(EInactive::Include))
		for (int part = 0; renderer->m_Mesh && part < int(renderer->m_Materials.size()); ++part)
		{
			const Res<Material> &material = renderer->m_Materials[size_t(part)];
			if (!material || !CanDissolve(*material)) continue;
			const Res<Material> copy = new Material(*material);
			MakeDissolve(*copy, inShader, inTexture, { });
			ioVariants.Add(*renderer, part, copy);
		}
}

void FlowAct_DissolveBRDF::Dissolve(SceneObject &inTarget, const Res<Shader> &inShader, const Res<Texture> &inTexture, const Color &inColor, float inDuration)
{
	ShowCopies(&CanDissolve);
	if (m_MaterialHolders.empty()) return Log::Error("Fatal Error - Material for Dissolving not Found");
	for (const MaterialHolder &holder : m_MaterialHolders) MakeDissolve(*holder.m_MaterialInstance, inShader, inTexture, inColor);
	auto burn = [this](float inPart)
	{
		for (const MaterialHolder &holder : m_MaterialHolders)
		{
			holder.m_MaterialInstance->SetNumber(cDissolve, 1 - inPart);
			if (inPart == 1 && holder.m_Renderer) holder.m_Renderer->m_CastsShadow = false;
		}
	};
	burn(0);
	m_Tweener.Stop();
	m_Tweener = RunTween(*this, burn, inDuration, { .m_Ease = EEase::Linear });
	for (BowArrow *arrow : inTarget.GetAllBelow<BowArrow>()) arrow->DisposeImmediately();
}

Res<Material> FlowAct_DissolveBRDF::GetDissolveMaterial() const
{
	if (m_MaterialHolders.empty()) return { };
	return m_MaterialHolders.front().m_MaterialInstance;
}
