#pragma once
#include "engine/core/Field.h"
#include "engine/picture/Texture.h"

/// The name of a material's value, looked up once: static const MaterialValue cTint("_TintColor");
class MaterialValue
{
public:
	explicit			MaterialValue(std::string_view inName);
	const std::string &	GetName() const;
	bool				operator == (const MaterialValue &) const = default;

	int					m_Index;
};

/// A pair of programs for the graphics card, with the switches it was built with: content/Shaders/*.glsl
class Shader final : public Resource
{
public:
	RESOURCE_CLASS(Shader);
	void				Load(const std::string &inFile) override;

	std::string			m_Text;
	bool				m_IsLit = false;									///< Wants to know the lamps, the room and its mirror
	bool				m_HoldsLight = false;								///< Expects light in the vertices' colours: see content/Shaders/Surface.glsl
	bool				AsksFor(const std::string &inValue) const			{ return m_Text.find("HAS" + inValue) != m_Text.npos; }	///< Has a switch for materials that set it

private:
	friend struct Device;

	GpuCopy				m_GpuCopy;
};

ENUM(EBlend, Solid, CutOut, Alpha, Add, Multiply)

/// How a surface looks: a shader and its values, told by content/Materials/*.xml. Whoever holds the same one shares its changes
class Material final : public Resource
{
public:
	RESOURCE_CLASS(Material);
						Material();
						Material(const Material &inMaterial);				///< A copy of its own, with all values
						~Material() override;
	void				Load(const std::string &inFile) override;

	const Res<Shader> &	GetShader() const;									///< "Shaders/Surface" when nobody chose one
	void				SetShader(const Res<Shader> &inShader);
	float				GetNumber(MaterialValue inValue) const				{ return GetColor(inValue).r; }	///< 0 when never set
	void				SetNumber(MaterialValue inValue, float inNumber)	{ SetColor(inValue, { inNumber, 0, 0, 0 }); }
	Color				GetColor(MaterialValue inValue) const;
	void				SetColor(MaterialValue inValue, const Color &inColor);	///< Vectors, too
	Res<Texture>		GetTexture(MaterialValue inValue) const;
	void				SetTexture(MaterialValue inValue, const Res<Texture> &inTexture);

	void				MarkChanged()										{ ++m_GpuCopy.m_Version; }	///< After writing to the fields below
	FIELD(EBlend, m_Blend);
	FIELD(int, m_Order);													///< Among what isn't solid: lower ones draw first, then what is farther away
	FIELD(bool, m_TestsDepth, true);
	FIELD(bool, m_WritesDepth, true);										///< What isn't solid never does
	FIELD(bool, m_IsTwoSided);

	static const std::vector<Material *> &GetAll();							///< All that are loaded, or made by code

	static const MaterialValue cColor;										///< "_Color"
	static const MaterialValue cMainTexture;								///< "_MainTex"
	static const MaterialValue cMainTexturePlace;							///< "_MainTexPlace": how often it repeats each way, and by how much it is shifted

private:
	friend struct Device;

	mutable FIELD(Res<Shader>, m_Shader);
	std::vector<std::pair<MaterialValue, Color>> m_Colors;
	std::vector<std::pair<MaterialValue, Res<Texture>>> m_Textures;
	GpuCopy				m_GpuCopy;
};
