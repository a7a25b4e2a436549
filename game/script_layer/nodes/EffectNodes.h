#pragma once
#include "engine/picture/Renderer.h"
#include "engine/tween/Tween.h"
#include "game/script_layer/runtime/FlowNode.h"

/// Base of the nodes that change how the graph's own object looks. They work on copies of its materials, made at their first use
class FlowMaterialNode : public FlowNode
{
public:
	using				FlowNode::FlowNode;

protected:
	struct MaterialHolder
	{
		Ref<Renderer>	m_Renderer;
		int				m_MaterialIndex;
		Res<Material>	m_MaterialOriginal, m_MaterialInstance;
	};

	void				ShowCopies(bool (*inIsWanted)(const Material &));
	void				ShowOriginals();
	void				SetColor(MaterialValue inValue, const Color &inColor);

	std::vector<MaterialHolder> m_MaterialHolders;
	Tween				m_Tweener;
};

class FlowAct_FlashShader final : public FlowMaterialNode
{
public:
	using				FlowMaterialNode::FlowMaterialNode;

	/// From white to the colour and back. An odd number of loops leaves the colour on
	void				Flash(const Color &inColor, float inDuration, int inLoops);
};

/// Burns all solid materials away, with a glowing edge
class FlowAct_DissolveBRDF final : public FlowMaterialNode
{
public:
	using				FlowMaterialNode::FlowMaterialNode;

	/// Arrows that stick in inTarget go at once. Without a shader the materials keep their own
	void				Dissolve(SceneObject &inTarget, const Res<Shader> &inShader, const Res<Texture> &inTexture, const Color &inColor, float inDuration);
	Res<Material>		GetDissolveMaterial() const;						///< The first of the burning copies; none before Dissolve has found one
};
