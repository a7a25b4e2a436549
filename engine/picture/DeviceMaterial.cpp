#include "engine/picture/DeviceParts.h"
#include "engine/core/Log.h"
#include "engine/picture/TextureQueue.h"
#include <OgreHardwarePixelBuffer.h>
#include <OgreHighLevelGpuProgram.h>
#include <OgreHighLevelGpuProgramManager.h>
#include <OgreLogManager.h>
#include <OgreMaterialManager.h>
#include <OgrePass.h>
#include <OgreTechnique.h>
#include <OgreTextureManager.h>
#include <utility>

static const std::string cGroup = Ogre::RGN_DEFAULT;
static std::string NewName() { static int sNumNames = 0; return std::to_string(++sNumNames); }		// The library needs a unique name for everything

// ---- Textures

void Device::TextureCopy::Empty()
{
	if (m_Texture != nullptr) Ogre::TextureManager::getSingleton().remove(m_Texture);
	m_Texture.reset();
}

void Device::TextureCopy::Fill(const Texture &inTexture)
{
	using namespace Ogre;
	const uint32_t width = std::max(inTexture.GetWidth(), 1), height = std::max(inTexture.GetHeight(), 1);
	const bool isTarget = inTexture.m_Pixels.empty(), hasOwnMips = inTexture.m_IsRelief && inTexture.m_HasMips;
	if (m_Texture == nullptr || m_Texture->getWidth() != width || m_Texture->getHeight() != height)
	{
		Empty();
		m_Texture = TextureManager::getSingleton().createManual(NewName(), cGroup, TEX_TYPE_2D, width, height, inTexture.m_HasMips? int(MIP_UNLIMITED) : 0,
			PF_BYTE_RGBA, isTarget? TU_RENDERTARGET : inTexture.m_HasMips && !hasOwnMips? int(TU_AUTOMIPMAP) | HBU_GPU_ONLY : HBU_GPU_ONLY);
	}
	m_HasPixels = !isTarget;
	if (!isTarget) m_Texture->getBuffer()->blitFromMemory(PixelBox(width, height, 1, PF_BYTE_RGBA, const_cast<uint32_t *>(inTexture.m_Pixels.data())));
	if (!hasOwnMips) return;
	::Texture smaller = inTexture;
	for (uint32_t level = 1; level <= m_Texture->getNumMipmaps(); ++level)
	{
		smaller.Halve();
		m_Texture->getBuffer(0, level)->blitFromMemory(PixelBox(uint32_t(smaller.GetWidth()), uint32_t(smaller.GetHeight()), 1, PF_BYTE_RGBA,
			smaller.m_Pixels.data()));
	}
}

void Device::TextureCopy::Fill(const Mirror &inMirror)
{
	using namespace Ogre;
	if (m_Texture == nullptr)
		m_Texture = TextureManager::getSingleton().createManual(NewName(), cGroup, TEX_TYPE_CUBE_MAP, Mirror::cSize, Mirror::cSize, Mirror::cLevels - 1,
			PF_BYTE_RGBA, HBU_GPU_ONLY);
	for (uint32_t level = 0; level < Mirror::cLevels; ++level)
		for (uint32_t side = 0; side < 6; ++side)
		{
			const uint32_t size = Mirror::cSize >> level;
			if (const std::vector<uint32_t> &pixels = inMirror.m_Pixels[level][side]; pixels.size() == size * size)
				m_Texture->getBuffer(side, level)->blitFromMemory(PixelBox(size, size, 1, PF_BYTE_RGBA, const_cast<uint32_t *>(pixels.data())));
		}
}

bool Device::Shows(const Texture &inTexture) { return !inTexture.m_IsRelief || sShaderLevel >= 600; }
void Device::Upload(const Texture &inTexture) { GetCopy<TextureCopy>(inTexture); }

bool Device::Holds(const Texture &inTexture)
{
	const TextureCopy *const copy = static_cast<TextureCopy *>(inTexture.m_GpuCopy.m_Copy.get());
	return copy != nullptr && copy->m_HasPixels && copy->m_Version == inTexture.m_GpuCopy.m_Version;
}

// ---- Shaders

/// Collects the errors that the library reports during its lifetime
struct ErrorListener final : Ogre::LogListener
{
	ErrorListener()																{ Ogre::LogManager::getSingleton().getDefaultLog()->addListener(this); }
	~ErrorListener() override													{ Ogre::LogManager::getSingleton().getDefaultLog()->removeListener(this); }
	void messageLogged(const Ogre::String &inText, Ogre::LogMessageLevel inLevel, bool, const Ogre::String &, bool &) override
	{
		if (inLevel == Ogre::LML_CRITICAL) m_Text += inText + "\n";
	}

	std::string m_Text;
};

/// Replaces a shader that doesn't compile by a magenta that nobody can miss
static constexpr const char *cStandIn =
	"#ifdef VERTEX\nin vec4 vertex; uniform vec4 view[4], bones[NUM_ROWS];\n"
	"void main() { vec4 p = vec4(dot(bones[0], vertex), dot(bones[1], vertex), dot(bones[2], vertex), 1.0); gl_Position = vec4(dot(view[0], p), dot(view[1], p), dot(view[2], p), dot(view[3], p)); }\n"
	"#else\nout vec4 shown; void main() { shown = vec4(1.0, 0.0, 1.0, 1.0); }\n#endif\n";

/// What comes before a shader's text, so that one text serves all cards
static std::string GetPrelude(Device::EDialect inDialect, bool inIsVertex)
{
	static constexpr const char *cBegins[] = { "#version 150\n", "#version 300 es\nprecision highp float;\nprecision highp int;\n",
		"#version 100\n#extension GL_OES_standard_derivatives : enable\nprecision highp float;\n#define texture texture2D\n#define shown gl_FragColor\n" };
	static constexpr const char *cOldWays[] = { "#define in varying\n", "#define in attribute\n#define out varying\n" };
	return Text(cBegins[int(inDialect)], inIsVertex? "#define VERTEX\n" : "#define PIXEL\n",
		inDialect == Device::EDialect::OldMobile? cOldWays[inIsVertex] : "");
}

/// Compiles one of the two programs and returns its name. outError stays empty when it works
static std::string Compile(Device::EDialect inDialect, Ogre::GpuProgramType inType, std::string inText, std::string &outError)
{
	const ErrorListener errors;
	const std::string name = NewName();
	if (inDialect == Device::EDialect::OldMobile)								// This dialect has a fixed name for the result, so the declaration must go
		for (const std::string_view declaration = "out vec4 shown;"; inText.find(declaration) != inText.npos; )
			inText.erase(inText.find(declaration), declaration.size());
	const auto program = Ogre::HighLevelGpuProgramManager::getSingleton().createProgram(name, cGroup, inDialect == Device::EDialect::Desktop? "glsl" : "glsles",
		inType);
	program->setSource(GetPrelude(inDialect, inType == Ogre::GPT_VERTEX_PROGRAM) + inText);
	try
	{
		program->load();
		if (program->hasCompileError()) outError = errors.m_Text.empty()? "it doesn't compile" : errors.m_Text;
	}
	catch (const Ogre::Exception &e) { outError = errors.m_Text.empty()? e.getDescription() : errors.m_Text; }	// Thrown for faulty directives, such as #if
	return name;
}

void Device::ShaderCopy::Empty()
{
	for (const Programs &programs : m_Programs)
		for (const std::string &name : { programs.m_Vertex, programs.m_Pixel }) Ogre::HighLevelGpuProgramManager::getSingleton().remove(name, cGroup);
	m_Programs.clear();
}

const Device::ShaderCopy::Programs &Device::ShaderCopy::GetPrograms(const Shader &inShader, const std::string &inSwitches)
{
	for (const Programs &programs : m_Programs)
		if (programs.m_Switches == inSwitches) return programs;

	Programs &programs = m_Programs.emplace_back();
	programs.m_Switches = inSwitches;
	std::string error;
	auto compile = [&](const std::string &inText)
	{
		programs.m_Vertex = Compile(sDialect, Ogre::GPT_VERTEX_PROGRAM, inSwitches + inText, error);
		programs.m_Pixel = Compile(sDialect, Ogre::GPT_FRAGMENT_PROGRAM, inSwitches + inText, error);
	};
	if (!inShader.m_Text.empty()) compile(inShader.m_Text);						// An empty text means a missing file, which was reported when it was loaded
	if (!error.empty() && !std::exchange(m_IsBroken, true)) Log::Error("Shader \"", inShader.GetPath(), "\" is broken: ", Trim(error));
	if (!error.empty() || inShader.m_Text.empty()) compile(cStandIn);
	return programs;
}

// ---- Values

void Device::Pass::Values::Find(const Ogre::GpuProgramParametersSharedPtr &inParameters)
{
	m_Parameters = inParameters;
	const auto &all = inParameters->getConstantDefinitions().map;
	auto find = [&all](const char *inName, Ogre::GpuParamVariability inChanges)
	{
		const auto found = all.find(inName);
		if (found == all.end()) return cNone;
		found->second.variability = inChanges;
		return found->second.physicalIndex;
	};
	m_View = find("view", Ogre::GPV_GLOBAL);
	m_Eye = find("eye", Ogre::GPV_GLOBAL);
	m_Exposure = find("exposure", Ogre::GPV_GLOBAL);
	m_Fog = find("fog", Ogre::GPV_GLOBAL);
	m_Bones = find("bones", Ogre::GPV_PER_OBJECT);
	m_Lamps = find("lamps", Ogre::GPV_PER_OBJECT);
	m_Probe = find("probe", Ogre::GPV_PER_OBJECT);
	m_MainLight = find("mainLight", Ogre::GPV_PER_OBJECT);
	m_Clearness = find("clearness", Ogre::GPV_PER_OBJECT);
	for (const auto &[name, value] : all)
		if (name[0] == '_' && value.isFloat()) m_OfMaterial.push_back({ MaterialValue(name), value.physicalIndex, std::min<size_t>(value.elementSize, 4) });
}

void Device::Pass::Values::SetView(const View &inView) const
{
	Set(m_View, inView.m_View, 4);
	Set(m_Eye, &inView.m_Eye, 1);
	Set(m_Exposure, &inView.m_Exposure, 1);
	Set(m_Fog, &inView.m_Fog, 1);
}

void Device::Pass::Values::SetMaterial(const Material &inMaterial) const
{
	for (const OfMaterial &value : m_OfMaterial)
	{
		const Color color = inMaterial.GetColor(value.m_Value);
		m_Parameters->_writeRawConstants(value.m_Place, &color.r, value.m_Size);
	}
}

// ---- Passes

Device::Pass::Pass(const Key &inKey, const Material &inMaterial, const DrawCall &inCall) : m_Key(inKey)
{
	m_Material = Ogre::MaterialManager::getSingleton().create(NewName(), cGroup);
	m_Pass = m_Material->getTechnique(0)->getPass(0);
	for (const auto &[value, texture] : inMaterial.m_Textures) AddTexture(value.GetName(), texture);
	if (inCall.m_LightMap != nullptr)
	{
		AddTexture("_LightMap", inCall.m_LightMap->m_Color);
		AddTexture("_LightDirection", inCall.m_LightMap->m_Direction);
	}
	if (inKey.m_Mirror != nullptr) AddMirror(inKey.m_Mirror);
	const Shader &shader = *inMaterial.GetShader();
	SetPrograms(GetCopy<ShaderCopy>(shader).GetPrograms(shader, GetSwitches(inMaterial)));
	SetState(inMaterial);
	SetMaterial(inMaterial);
	m_Material->load();
}

Device::Pass::~Pass()
{
	Ogre::MaterialManager::getSingleton().remove(m_Material);
	if (sUsed == this) sUsed = nullptr;											// Another pass may get the same address
}

/// Blending two mip levels doubles the look-ups, which only a graphics card gets for free. On bodies it isn't missed
static Ogre::FilterOptions GetMipFilter(const Texture &inTexture, int inShaderLevel, bool inIsSkinned)
{
	if (!inTexture.m_HasMips) return Ogre::FO_NONE;
	return Device::IsSoftware() && (inShaderLevel < 1000 || inIsSkinned)? Ogre::FO_POINT : Ogre::FO_LINEAR;
}

void Device::Pass::AddTexture(const std::string &inName, const Res<Texture> &inTexture)
{
	if (!inTexture || !Shows(*inTexture)) return;
	Ogre::TextureUnitState &unit = *m_Pass->createTextureUnitState();
	static constexpr Ogre::TextureAddressingMode cWraps[] = { Ogre::TAM_WRAP, Ogre::TAM_CLAMP, Ogre::TAM_MIRROR };
	unit.setTextureAddressingMode(cWraps[int(inTexture->m_Wrap)]);
	// Keeps floors clear far away. A software renderer would take 4 times as long for it
	const bool isSharp = inTexture->m_HasMips && sShaderLevel >= 1000 && !IsSoftware();
	const Ogre::FilterOptions filter = isSharp? Ogre::FO_ANISOTROPIC : Ogre::FO_LINEAR;
	unit.setTextureFiltering(filter, filter, GetMipFilter(*inTexture, sShaderLevel, m_Key.m_IsSkinned));
	if (isSharp) unit.setTextureAnisotropy(4);
	m_Units.push_back({ inName, inTexture });
}

void Device::Pass::AddMirror(Mirror *inMirror)
{
	Ogre::TextureUnitState &unit = *m_Pass->createTextureUnitState();
	unit.setTextureAddressingMode(Ogre::TAM_CLAMP);
	unit.setTextureFiltering(Ogre::FO_LINEAR, Ogre::FO_LINEAR, Ogre::FO_LINEAR);
	m_Mirror = inMirror;
}

/// content/Shaders/Surface.glsl tells what they do
std::string Device::Pass::GetSwitches(const Material &inMaterial) const
{
	static constexpr const char *cBlends[] = { "SOLID", "CUT_OUT", "ALPHA", "ADD", "MULTIPLY" };
	std::string switches = Text("#define LEVEL ", sShaderLevel, "\n#define ", cBlends[int(inMaterial.m_Blend)], "\n#define NUM_ROWS ",
		3 * (m_Key.m_IsSkinned? DrawCall::cMaxBones : 1), "\n#define MAX_LAMPS ", m_Key.m_NumLamps, "\n#define LAMP_ROWS ", 3 * m_Key.m_NumLamps, "\n");
	if (m_Key.m_IsSkinned) switches += "#define SKINNED\n";
	if (m_Key.m_IsTinted) switches += "#define HAS_Colors\n";
	if (m_Key.m_IsFoggy) switches += "#define FOG\n";
	if (m_Key.m_IsForLastPass) switches += "#define FOR_LAST_PASS\n";
	auto add = [&](const std::string &inName) { if (inMaterial.GetShader()->AsksFor(inName)) switches += Text("#define HAS", inName, "\n"); };
	for (const Unit &unit : m_Units) add(unit.m_Name);
	for (const auto &[value, color] : inMaterial.m_Colors) add(value.GetName());
	if (m_Mirror) add("_Mirror");
	return switches;
}

void Device::Pass::SetPrograms(const ShaderCopy::Programs &inPrograms)
{
	m_Pass->setVertexProgram(inPrograms.m_Vertex);
	m_Pass->setFragmentProgram(inPrograms.m_Pixel);
	m_Vertex.Find(m_Pass->getVertexProgramParameters());
	m_Pixel.Find(m_Pass->getFragmentProgramParameters());
	auto connect = [this](const std::string &inName, size_t inUnit)
	{
		if (const auto *const sampler = m_Pixel.m_Parameters->_findNamedConstantDefinition(inName))
			m_Pixel.m_Parameters->_writeRawConstant(sampler->physicalIndex, int(inUnit));
	};
	for (size_t i = 0; i < m_Units.size(); ++i) connect(m_Units[i].m_Name, i);
	if (!m_Mirror) return;
	connect("_Mirror", m_Units.size());
	const Vec3 &from = m_Mirror->m_From, &min = m_Mirror->m_Min, &max = m_Mirror->m_Max;
	const Row rows[3] = { { from.x, from.y, from.z }, { min.x, min.y, min.z }, { max.x, max.y, max.z } };
	if (const auto *const place = m_Pixel.m_Parameters->_findNamedConstantDefinition("mirror"))
		m_Pixel.m_Parameters->_writeRawConstants(place->physicalIndex, &rows[0].x, 12);
}

void Device::Pass::SetState(const Material &inMaterial)
{
	using namespace Ogre;
	// The picture's alpha tells what glows, or else what is covered. Blood on a lamp covers its glow, too
	const SceneBlendFactor left = m_Key.m_IsForLastPass? SBF_ONE_MINUS_SOURCE_ALPHA : SBF_ONE;
	switch (inMaterial.m_Blend)
	{
	case EBlend::Alpha:		m_Pass->setSeparateSceneBlending(SBF_SOURCE_ALPHA, SBF_ONE_MINUS_SOURCE_ALPHA, SBF_ZERO, left); break;
	case EBlend::Add:		m_Pass->setSceneBlending(SBF_ONE, SBF_ONE); break;
	case EBlend::Multiply:	m_Pass->setSeparateSceneBlending(SBF_DEST_COLOUR, SBF_ZERO, SBF_ZERO, SBF_ONE); break;
	default:				break;
	}
	m_Pass->setDepthCheckEnabled(inMaterial.m_TestsDepth);
	m_Pass->setDepthWriteEnabled(inMaterial.m_WritesDepth && inMaterial.m_Blend <= EBlend::CutOut);
	m_Pass->setCullingMode(inMaterial.m_IsTwoSided? CULL_NONE : CULL_ANTICLOCKWISE);
}

void Device::Pass::SetMaterial(const Material &inMaterial) const
{
	m_Vertex.SetMaterial(inMaterial);
	m_Pixel.SetMaterial(inMaterial);
}

// ---- Materials

bool Device::MaterialCopy::Plan::Fits(const Material &inMaterial) const
{
	return m_Shader == inMaterial.GetShader() && m_Blend == inMaterial.m_Blend && m_TestsDepth == inMaterial.m_TestsDepth
		&& m_WritesDepth == inMaterial.m_WritesDepth && m_IsTwoSided == inMaterial.m_IsTwoSided && m_NumValues == inMaterial.m_Colors.size()
		&& m_Textures == inMaterial.m_Textures;
}

void Device::MaterialCopy::Fill(const Material &inMaterial)
{
	if (!m_Plan.Fits(inMaterial))
	{
		m_Passes.clear();
		m_Plan = { inMaterial.GetShader(), inMaterial.m_Blend, inMaterial.m_TestsDepth, inMaterial.m_WritesDepth, inMaterial.m_IsTwoSided,
			inMaterial.m_Colors.size(), inMaterial.m_Textures };
	}
	for (const auto &pass : m_Passes) pass->SetMaterial(inMaterial);
}

Device::Pass &Device::MaterialCopy::GetPass(const Material &inMaterial, const DrawCall &inCall, bool inIsTinted, bool &outIsNew)
{
	const Pass::Key key{ inCall.m_IsSkinned, inIsTinted, sView.m_Fog.w > 0, sView.m_IsForLastPass, inCall.m_NumLamps,
		inCall.m_LightMap != nullptr? inCall.m_LightMap->m_Color.Get() : nullptr, sShaderLevel >= 1000? inCall.m_Mirror : nullptr };
	outIsNew = false;
	for (const auto &pass : m_Passes)
		if (pass->m_Key == key) return *pass;
	outIsNew = true;
	return *m_Passes.emplace_back(std::make_unique<Pass>(key, inMaterial, inCall));
}

void Device::ForgetMaterials()
{
	for (const Material *material : Material::GetAll())
		if (material->m_GpuCopy.m_Copy != nullptr) static_cast<MaterialCopy *>(material->m_GpuCopy.m_Copy.get())->Empty();
}

void Device::SetShaderLevel(int inLevel)
{
	if (sDialect == EDialect::OldMobile) inLevel = std::min(inLevel, 400);		// This dialect can't express the effects of higher levels
	if (std::exchange(sShaderLevel, inLevel) == inLevel) return;
	ForgetMaterials();
	TextureQueue::MarkPending();
}
