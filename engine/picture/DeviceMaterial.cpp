#include "engine/picture/DeviceParts.h"
#include "engine/core/Log.h"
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
static std::string NewName() { static int sNumNames = 0; return std::to_string(++sNumNames); }		// The library wants names for all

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
	const bool isTarget = inTexture.m_Pixels.empty();
	if (m_Texture == nullptr || m_Texture->getWidth() != width || m_Texture->getHeight() != height)
	{
		Empty();
		m_Texture = TextureManager::getSingleton().createManual(NewName(), cGroup, TEX_TYPE_2D, width, height, inTexture.m_HasMips? int(MIP_UNLIMITED) : 0, PF_BYTE_RGBA, isTarget? TU_RENDERTARGET : inTexture.m_HasMips? int(TU_AUTOMIPMAP) | HBU_GPU_ONLY : HBU_GPU_ONLY);
	}
	if (!isTarget) m_Texture->getBuffer()->blitFromMemory(PixelBox(width, height, 1, PF_BYTE_RGBA, const_cast<uint32_t *>(inTexture.m_Pixels.data())));
}

Device::TextureCopy &Device::Get(const Texture &inTexture)
{
	const Drawn &drawn = inTexture.m_Drawn;
	if (drawn.m_Copy == nullptr) drawn.m_Copy = std::make_shared<TextureCopy>();
	TextureCopy &copy = *static_cast<TextureCopy *>(drawn.m_Copy.get());
	if (copy.m_Version != drawn.m_Version)
	{
		copy.m_Version = drawn.m_Version;
		copy.Fill(inTexture);
	}
	return copy;
}

// ---- Shaders

/// What the library reports while it lives
struct ErrorListener final : Ogre::LogListener
{
	ErrorListener()																{ Ogre::LogManager::getSingleton().getDefaultLog()->addListener(this); }
	~ErrorListener() override													{ Ogre::LogManager::getSingleton().getDefaultLog()->removeListener(this); }
	void messageLogged(const Ogre::String &inText, Ogre::LogMessageLevel inLevel, bool, const Ogre::String &, bool &) override { if (inLevel == Ogre::LML_CRITICAL) m_Text += inText + "\n"; }

	std::string m_Text;
};

/// Shown in place of a shader that doesn't compile: the magenta that nobody can miss
static constexpr const char *cStandIn =
	"#ifdef VERTEX\nin vec4 vertex; uniform vec4 view[4], bones[NUM_ROWS];\n"
	"void main() { vec4 p = vec4(dot(bones[0], vertex), dot(bones[1], vertex), dot(bones[2], vertex), 1.0); gl_Position = vec4(dot(view[0], p), dot(view[1], p), dot(view[2], p), dot(view[3], p)); }\n"
	"#else\nout vec4 shown; void main() { shown = vec4(1.0, 0.0, 1.0, 1.0); }\n#endif\n";

/// Compiles one of the two programs and gives its name; an error's text when it fails
std::string Device::ShaderCopy::Compile(Ogre::GpuProgramType inType, const std::string &inText, std::string &outError)
{
	const ErrorListener errors;
	const std::string name = NewName();
	const bool isMobile = sDialect == EDialect::Mobile;
	const auto program = Ogre::HighLevelGpuProgramManager::getSingleton().createProgram(name, cGroup, isMobile? "glsles" : "glsl", inType);
	program->setSource(Text(isMobile? "#version 300 es\nprecision highp float;\nprecision highp int;\n" : "#version 150\n", inType == Ogre::GPT_VERTEX_PROGRAM? "#define VERTEX\n" : "#define PIXEL\n", inText));
	program->load();
	if (program->hasCompileError()) outError = errors.m_Text.empty()? "it doesn't compile" : errors.m_Text;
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
	const Drawn &drawn = inShader.m_Drawn;
	if (drawn.m_Copy == nullptr) drawn.m_Copy = std::make_shared<ShaderCopy>();
	ShaderCopy &copy = *static_cast<ShaderCopy *>(drawn.m_Copy.get());
	for (const Programs &programs : copy.m_Programs) if (programs.m_Switches == inSwitches) return programs;

	Programs &programs = copy.m_Programs.emplace_back();
	programs.m_Switches = inSwitches;
	std::string error;
	auto compile = [&](const std::string &inText)
	{
		programs.m_Vertex = Compile(Ogre::GPT_VERTEX_PROGRAM, inSwitches + inText, error);
		programs.m_Pixel = Compile(Ogre::GPT_FRAGMENT_PROGRAM, inSwitches + inText, error);
	};
	if (!inShader.m_Text.empty()) compile(inShader.m_Text);						// A missing one was reported when it was loaded
	if (!error.empty()) Log::Error("Shader \"", inShader.GetPath(), "\" is broken: ", Trim(error));
	if (!error.empty() || inShader.m_Text.empty()) compile(cStandIn);
	return programs;
}

// ---- Materials

Device::Pass::~Pass()
{
	if (m_Material != nullptr) Ogre::MaterialManager::getSingleton().remove(m_Material);
	if (sUsed == this) sUsed = nullptr;											// Its place may soon be another's
}

void Device::MaterialCopy::Empty()
{
	m_Passes.clear();
	m_Plan = { };
}

void Device::Pass::Values::Find(const Ogre::GpuProgramParametersSharedPtr &inParameters)
{
	m_Parameters = inParameters;
	auto find = [&](const char *inName, Ogre::GpuParamVariability inChanges)
	{
		const Ogre::GpuConstantDefinition *const found = inParameters->_findNamedConstantDefinition(inName);
		if (found == nullptr) return cNone;
		found->variability = inChanges;
		return found->physicalIndex;
	};
	m_View = find("view", Ogre::GPV_GLOBAL);
	m_Eye = find("eye", Ogre::GPV_GLOBAL);
	m_Ambient = find("ambient", Ogre::GPV_GLOBAL);
	m_Fog = find("fog", Ogre::GPV_GLOBAL);
	m_Bones = find("bones", Ogre::GPV_PER_OBJECT);
	m_Lights = find("lights", Ogre::GPV_PER_OBJECT);
	m_NumLights = find("numLights", Ogre::GPV_PER_OBJECT);
}

void Device::Pass::Values::SetView(const View &inView) const
{
	Set(m_View, inView.m_View, 4);
	Set(m_Eye, &inView.m_Eye, 1);
	Set(m_Ambient, &inView.m_Ambient, 1);
	Set(m_Fog, &inView.m_Fog, 1);
}

static void SetBlending(Ogre::Pass &ioPass, EBlend inBlend)
{
	using namespace Ogre;
	switch (inBlend)															// The picture's alpha tells what glows: only Add has a say in it
	{
	case EBlend::Alpha:		return ioPass.setSeparateSceneBlending(SBF_SOURCE_ALPHA, SBF_ONE_MINUS_SOURCE_ALPHA, SBF_ZERO, SBF_ONE);
	case EBlend::Add:		return ioPass.setSceneBlending(SBF_ONE, SBF_ONE);
	case EBlend::Multiply:	return ioPass.setSeparateSceneBlending(SBF_DEST_COLOUR, SBF_ZERO, SBF_ZERO, SBF_ONE);
	default:				return;
	}
}

void Device::MaterialCopy::SetValues(Pass &ioPass, const Material &inMaterial)
{
	for (const auto &[value, color] : inMaterial.m_Colors)
		for (const Pass::Values *program : { &ioPass.m_Vertex, &ioPass.m_Pixel })
			if (const Ogre::GpuConstantDefinition *const found = program->m_Parameters->_findNamedConstantDefinition(value.GetName()); found != nullptr && found->isFloat())
				program->m_Parameters->_writeRawConstants(found->physicalIndex, &color.r, std::min<size_t>(4, found->elementSize));
}

void Device::MaterialCopy::Update(const Material &inMaterial)
{
	const Plan plan{ inMaterial.GetShader(), inMaterial.m_Blend, inMaterial.m_TestsDepth, inMaterial.m_WritesDepth && inMaterial.m_Blend <= EBlend::CutOut, inMaterial.m_IsTwoSided, inMaterial.m_Textures };
	if (!(plan == m_Plan))
	{
		m_Passes.clear();
		m_Plan = plan;
	}
	for (const auto &pass : m_Passes) SetValues(*pass, inMaterial);
}

Device::Pass &Device::MaterialCopy::GetPass(const Material &inMaterial, const DrawCall &inCall, bool inIsTinted)
{
	const bool countsLights = sShaderLevel >= 400;								// Else there are programs for each number: a software renderer hates loops
	const Pass::Key key{ inCall.m_IsSkinned, inIsTinted, countsLights? -1 : inCall.m_NumLights, inCall.m_LightMap != nullptr? inCall.m_LightMap->m_Color.Get() : nullptr };
	for (const auto &pass : m_Passes) if (pass->m_Key == key) return *pass;

	static constexpr const char *cBlends[] = { "SOLID", "CUT_OUT", "ALPHA", "ADD", "MULTIPLY" };
	Pass &pass = *m_Passes.emplace_back(std::make_unique<Pass>());
	pass.m_Key = key;
	pass.m_Material = Ogre::MaterialManager::getSingleton().create(NewName(), cGroup);
	pass.m_Pass = pass.m_Material->getTechnique(0)->getPass(0);
	const int maxLights = countsLights? DrawCall::cMaxLights : key.m_NumLights;
	std::string switches = Text("#define LEVEL ", sShaderLevel, "\n#define ", cBlends[int(m_Plan.m_Blend)], "\n#define NUM_ROWS ", 3 * (key.m_IsSkinned? DrawCall::cMaxBones : 1), "\n#define MAX_LIGHTS ", maxLights, "\n#define LIGHT_ROWS ", 3 * maxLights, "\n");
	if (!countsLights) switches += Text("#define NUM_LIGHTS ", key.m_NumLights, "\n");
	if (key.m_IsSkinned) switches += "#define SKINNED\n";
	if (inIsTinted) switches += "#define HAS_Colors\n";
	std::vector<std::string> samplers;
	auto addTexture = [&](const std::string &inName, const Res<Texture> &inTexture)
	{
		if (!inTexture) return;
		Ogre::TextureUnitState &unit = *pass.m_Pass->createTextureUnitState();
		unit.setTextureAddressingMode(inTexture->m_Wrap == EWrap::Clamp? Ogre::TAM_CLAMP : Ogre::TAM_WRAP);
		unit.setTextureFiltering(Ogre::FO_LINEAR, Ogre::FO_LINEAR, inTexture->m_HasMips? Ogre::FO_LINEAR : Ogre::FO_NONE);
		pass.m_Textures.push_back(inTexture);
		samplers.push_back(inName);
		switches += "#define HAS" + inName + "\n";
	};
	for (const auto &[value, texture] : m_Plan.m_Textures) addTexture(value.GetName(), texture);
	if (inCall.m_LightMap != nullptr)
	{
		addTexture("_LightMap", inCall.m_LightMap->m_Color);
		addTexture("_LightDirection", inCall.m_LightMap->m_Direction);
	}

	const ShaderCopy::Programs &programs = ShaderCopy::GetPrograms(*m_Plan.m_Shader, switches);
	pass.m_Pass->setVertexProgram(programs.m_Vertex);
	pass.m_Pass->setFragmentProgram(programs.m_Pixel);
	pass.m_Vertex.Find(pass.m_Pass->getVertexProgramParameters());
	pass.m_Pixel.Find(pass.m_Pass->getFragmentProgramParameters());
	for (size_t i = 0; i < samplers.size(); ++i)
		if (const auto *const found = pass.m_Pixel.m_Parameters->_findNamedConstantDefinition(samplers[i])) pass.m_Pixel.m_Parameters->_writeRawConstant(found->physicalIndex, int(i));
	SetValues(pass, inMaterial);

	SetBlending(*pass.m_Pass, m_Plan.m_Blend);
	pass.m_Pass->setDepthCheckEnabled(m_Plan.m_TestsDepth);
	pass.m_Pass->setDepthWriteEnabled(m_Plan.m_WritesDepth);
	pass.m_Pass->setCullingMode(m_Plan.m_IsTwoSided? Ogre::CULL_NONE : Ogre::CULL_ANTICLOCKWISE);
	pass.m_Material->load();
	return pass;
}

Device::MaterialCopy &Device::Get(const Material &inMaterial)
{
	const Drawn &drawn = inMaterial.m_Drawn;
	if (drawn.m_Copy == nullptr) drawn.m_Copy = std::make_shared<MaterialCopy>();
	MaterialCopy &copy = *static_cast<MaterialCopy *>(drawn.m_Copy.get());
	if (copy.m_Version != drawn.m_Version)
	{
		copy.m_Version = drawn.m_Version;
		copy.Update(inMaterial);
	}
	return copy;
}

void Device::ForgetMaterials()
{
	for (const Material *material : Material::GetAll())
		if (material->m_Drawn.m_Copy != nullptr)
		{
			Part &copy = *static_cast<MaterialCopy *>(material->m_Drawn.m_Copy.get());
			copy.Empty();
			copy.m_Version = 0;
		}
	sUsed = nullptr;
}

void Device::SetShaderLevel(int inLevel)
{
	if (std::exchange(sShaderLevel, inLevel) != inLevel) ForgetMaterials();
}
