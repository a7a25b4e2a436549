#include "engine/picture/Material.h"
#include "engine/core/SceneFile.h"
#include "engine/core/Text.h"
#include "engine/core/World.h"
#include <stdexcept>

RESOURCE(Shader, "glsl");

/// A missing or broken material shows a magenta checkerboard
static Resource *NewStandIn()
{
	auto *const material = new Material;
	material->SetTexture(Material::cMainTexture, new Texture);
	return material;
}
static const bool sIsRegistered = Resources::Register({ Material::cClassName, "xml", &NewStandIn });	// A new material is a stand-in until Load fills it

/// Returns the file's text with all its includes. inChain holds the files through which it was included
static std::string ReadWithIncludes(const std::string &inFile, std::vector<std::string> inChain)
{
	static constexpr std::string_view cInclude = "#include \"";
	inChain.push_back(inFile);
	std::string text = Resources::ReadFile(inFile);
	for (size_t at; (at = text.find(cInclude)) != text.npos; )
	{
		const size_t begin = at + cInclude.size(), end = std::min(text.find('"', begin), text.size());
		const std::string path = text.substr(begin, end - begin), file = Resources::FindFile(path, "glsl");
		if (file.empty()) throw std::runtime_error(Text("it includes \"", path, "\", which isn't there"));
		if (std::ranges::find(inChain, file) != inChain.end()) throw std::runtime_error(Text("\"", path, "\" includes itself"));
		text.replace(at, end + 1 - at, ReadWithIncludes(file, inChain));
	}
	return text;
}

void Shader::Load(const std::string &inFile)
{
	m_Text = ReadWithIncludes(inFile, { });
	++m_GpuCopy.m_Version;
	m_IsLit = m_Text.find("uniform vec4 probe") != m_Text.npos && m_Text.find("#define UNLIT") == m_Text.npos;
	m_HoldsLight = m_Text.find("#define HOLDS_LIGHT") != m_Text.npos;
}

// ---- Names of the materials' values

static std::vector<std::string> &GetValueNames() { static auto &names = *new std::vector<std::string>; return names; }

MaterialValue::MaterialValue(std::string_view inName)
{
	std::vector<std::string> &names = GetValueNames();
	const auto found = std::find(names.begin(), names.end(), inName);
	m_Index = int(found - names.begin());
	if (found == names.end()) names.emplace_back(inName);
}

const std::string &MaterialValue::GetName() const { return GetValueNames()[m_Index]; }

const MaterialValue Material::cColor("_Color"), Material::cMainTexture("_MainTex"), Material::cMainTexturePlace("_MainTexPlace");

// ---- Materials

static std::vector<Material *> &GetList() { static auto &all = *new std::vector<Material *>; return all; }
const std::vector<Material *> &Material::GetAll() { return GetList(); }

Material::Material()
{
	SetColor(cColor, { });
	SetColor(cMainTexturePlace, { 1, 1, 0, 0 });
	GetList().push_back(this);
}

Material::Material(const Material &inMaterial) : Resource(inMaterial), m_Blend(inMaterial.m_Blend), m_Order(inMaterial.m_Order),
	m_TestsDepth(inMaterial.m_TestsDepth), m_WritesDepth(inMaterial.m_WritesDepth), m_IsTwoSided(inMaterial.m_IsTwoSided), m_Shader(inMaterial.m_Shader),
	m_Colors(inMaterial.m_Colors), m_Textures(inMaterial.m_Textures)
{
	GetList().push_back(this);
}

Material::~Material() { std::erase(GetList(), this); }

uint32_t Material::GetSortNumber() const
{
	if (!m_SortNumber) m_SortNumber = uint32_t(std::hash<std::string>()(GetPath()) & 0x3FFFFF);
	return *m_SortNumber;
}

template <class List> static auto Find(List &inList, MaterialValue inValue) -> decltype(&inList.front().second)
{
	for (auto &[value, content] : inList)
		if (value == inValue) return &content;
	return nullptr;
}

template <class T> static void Set(std::vector<std::pair<MaterialValue, T>> &ioList, MaterialValue inValue, const T &inContent)
{
	if (T *const found = Find(ioList, inValue)) *found = inContent;
	else ioList.emplace_back(inValue, inContent);
}

const Res<Shader> &Material::GetShader() const
{
	if (!m_Shader) m_Shader = Resources::Load<Shader>("Shaders/Surface");
	return m_Shader;
}

void Material::SetShader(const Res<Shader> &inShader)
{
	m_Shader = inShader;
	MarkChanged();
}

Color Material::GetColor(MaterialValue inValue) const
{
	const Color *const found = Find(m_Colors, inValue);
	return found != nullptr? *found : Color{ 0, 0, 0, 0 };
}

void Material::SetColor(MaterialValue inValue, const Color &inColor)
{
	Set(m_Colors, inValue, inColor);
	MarkChanged();
}

Res<Texture> Material::GetTexture(MaterialValue inValue) const
{
	const Res<Texture> *const found = Find(m_Textures, inValue);
	return found != nullptr? *found : nullptr;
}

void Material::SetTexture(MaterialValue inValue, const Res<Texture> &inTexture)
{
	Set(m_Textures, inValue, inTexture);
	MarkChanged();
}

// ---- Scrolling textures, for chains and belts

static void Scroll()
{
	static const MaterialValue cSpeed("_ScrollSpeed");
	for (Material *material : Material::GetAll())
		if (const Color step = material->GetColor(cSpeed) * Clock::Delta(); step.r != 0 || step.g != 0)
		{
			Color place = material->GetColor(Material::cMainTexturePlace);
			place.b += step.r - std::floor(place.b + step.r);
			place.a += step.g - std::floor(place.a + step.g);
			material->SetColor(Material::cMainTexturePlace, place);
		}
}
static const bool sIsAdded = AddFacility(EMoment::Batches, &Scroll);

// ---- Files: <material m_Blend="Add" _Color="#5FE6FF" _Glow="0.5" _MainTex="Textures/Lamp"/>

void Material::Load(const std::string &inFile)
{
	const std::shared_ptr<const SceneText> text = SceneText::Read(inFile, "material");
	pugi::xml_node node = text->GetRoot();
	m_Textures.clear();
	for (pugi::xml_attribute a = node.first_attribute(), next; a; a = next)
	{
		next = a.next_attribute();
		if (a.name()[0] != '_') continue;											// An attribute without "_" is a field of the material, which is read below
		const MaterialValue value(a.name());
		Color color{ 0, 0, 0, 0 };
		if (FromText(a.value(), color.r) || TypeOf<Color>().Read(&color, a.value(), nullptr)) SetColor(value, color);
		else SetTexture(value, Resources::Load<Texture>(a.value()));
		node.remove_attribute(a);
	}
	const Parameters none;
	FieldReader{ *text, none, node, nullptr, cClassName }.ReadFields(this, FieldTable::Make<Material>(), node);
	MarkChanged();
}
