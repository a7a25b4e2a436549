#include "engine/picture/Gui.h"
#include "engine/core/Text.h"
#include "engine/core/World.h"
#include "engine/picture/Device.h"
#include "engine/picture/Picture.h"
#include "engine/picture/ShaderVariants.h"
#include "engine/font/UIFont.h"

/// Things drawn one after the other that share a texture. A run keeps its material from frame to frame
struct Run
{
	Res<Texture>		m_Texture;
	Res<Material>		m_Material;
};
// One run for each part of sMesh, in the same order. Behind them are runs that only earlier frames needed
static std::vector<Run> sRuns;
static Res<Mesh> sMesh;

/// Returns the run to which the next thing to draw belongs. Letters and plain rectangles need no texture and join any run
static Mesh::Part &GetRun(const Res<Texture> &inTexture)
{
	if (!sMesh) sMesh = new Mesh;
	std::vector<Mesh::Part> &parts = sMesh->m_Parts;
	if (!parts.empty() && (!inTexture || inTexture == sRuns[parts.size() - 1].m_Texture)) return parts.back();
	const size_t place = parts.size();
	parts.push_back({ uint32_t(sMesh->m_Indices.size()), 0 });
	if (sRuns.size() == place) sRuns.emplace_back();
	Run &run = sRuns[place];
	if (!run.m_Material || run.m_Texture != inTexture)
	{
		run.m_Texture = inTexture;
		run.m_Material = Gui::MakeMaterial(inTexture);
	}
	return parts.back();
}

/// inEdge is for letters: see content/Shaders/Interface.glsl
static void Add(const Res<Texture> &inTexture, const Vec2 &inMin, const Vec2 &inMax, const Vec2 &inPictureMin, const Vec2 &inPictureMax, const Color &inColor,
	const Vec2 &inEdge)
{
	if (!Picture::IsOpen()) return;
	Mesh::Part &run = GetRun(inTexture);
	Mesh &mesh = *sMesh;
	const uint32_t first = uint32_t(mesh.m_Positions.size()), color = inColor.Pack();
	for (int corner = 0; corner < 4; ++corner)
	{
		const bool isRight = corner == 1 || corner == 2, isLow = corner >= 2;
		mesh.m_Positions.push_back({ isRight? inMax.x : inMin.x, isLow? inMax.y : inMin.y, 0 });
		mesh.m_UVs.push_back({ isRight? inPictureMax.x : inPictureMin.x, isLow? inPictureMax.y : inPictureMin.y });
		mesh.m_LightUVs.push_back(inEdge);
		mesh.m_Colors.push_back(color);
	}
	for (const uint32_t corner : { 0, 1, 2, 0, 2, 3 }) mesh.m_Indices.push_back(first + corner);
	run.m_NumIndices += 6;
}

// The last argument, inEdge, tells the shader that the whole rectangle is the inside of a letter
void Gui::Rectangle(const Vec2 &inAt, const Vec2 &inSize, const Color &inColor) { Add({ }, inAt, inAt + inSize, { }, { }, inColor, { 1, -10 }); }
void Gui::Picture(const Vec2 &inAt, const Vec2 &inSize, const Res<Texture> &inTexture, const Color &inColor)
{
	Add(inTexture, inAt, inAt + inSize, { 0, 0 }, { 1, 1 }, inColor, { });
}

void Gui::Label(const Vec2 &inAt, std::string_view inText, const Color &inColor, float inHeight)
{
	UIFont &font = *UIFont::GetDefault();
	Vec2 pen = inAt;
	while (!inText.empty())
	{
		const uint32_t code = TakeLetter(inText);
		if (code == '\n') { pen = { inAt.x, pen.y + inHeight }; continue; }
		const UIFont::Glyph &glyph = font.GetGlyph(code);
		if (glyph.m_Min != glyph.m_Max)
		{
			font.Paint(code);
			Add({ }, pen + glyph.m_Min * inHeight, pen + glyph.m_Max * inHeight, glyph.m_PictureMin, glyph.m_PictureMax, inColor,
				{ 2 * UIFont::cReach * inHeight, 0.5f });
		}
		pen.x += glyph.m_Advance * inHeight;
	}
}

float Gui::GetWidth(std::string_view inLine, float inHeight)
{
	float width = 0;
	while (!inLine.empty()) width += UIFont::GetDefault()->GetGlyph(TakeLetter(inLine)).m_Advance * inHeight;
	return width;
}

Res<Material> Gui::MakeMaterial(const Res<Texture> &inTexture)
{
	static const MaterialValue cLetters("_Letters");
	const Res<Material> material = new Material(*Resources::Load<Material>("Materials/Interface"));
	material->SetTexture(cLetters, UIFont::GetSheet());
	if (inTexture) material->SetTexture(Material::cMainTexture, inTexture);
	return material;
}

/// Returns null, for widgets without a texture, and one texture of each kind that widgets show. A software renderer has other shader code for sizes that are
/// powers of two
static std::vector<Res<Texture>> MakeKindsOfTextures()
{
	std::vector<Res<Texture>> kinds{ nullptr };
	for (const EWrap wrap : { EWrap::Repeat, EWrap::Clamp })
		for (const int width : { 2, 3 })
			for (const int height : { 2, 3 })
			{
				Texture &texture = *kinds.emplace_back(new Texture);
				texture.SetSize(width, height);
				texture.m_Wrap = wrap;
			}
	return kinds;
}

void Gui::MakePrograms()
{
	const Res<Mesh> sample = MakeSampleMesh(&Mesh::m_UVs, &Mesh::m_LightUVs, &Mesh::m_Colors);
	Device::SetView({ .m_View = { cAsItIs[0], cAsItIs[1], cAsItIs[2], cAsItIs[3] } });
	for (const Res<Texture> &texture : MakeKindsOfTextures())
	{
		const Res<Material> material = MakeMaterial(texture);
		Device::MakePrograms({ .m_Mesh = sample.Get(), .m_Part = 0, .m_Material = material.Get() });
	}
}

void Gui::Draw()
{
	if (!sMesh || sMesh->m_Indices.empty()) return;
	sMesh->MarkChanged();
	Device::SetTarget(nullptr);
	Device::SetView({ .m_View = { { 2 / float(Picture::GetWidth()), 0, 0, -1 }, { 0, -2 / float(Picture::GetHeight()), 0, 1 }, { 0, 0, 1, 0 },
		{ 0, 0, 0, 1 } } });
	for (size_t i = 0; i < sMesh->m_Parts.size(); ++i) Device::Draw({ .m_Mesh = sMesh.Get(), .m_Part = int(i), .m_Material = sRuns[i].m_Material.Get() });
}

void Gui::Clear()
{
	if (!sMesh) return;
	sMesh->m_Positions.clear();
	sMesh->m_UVs.clear();
	sMesh->m_LightUVs.clear();
	sMesh->m_Colors.clear();
	sMesh->m_Indices.clear();
	sMesh->m_Parts.clear();
}

static void Forget()
{
	Gui::Clear();															// Each part of the mesh needs its run in sRuns, so the mesh is cleared first
	sRuns.clear();
}

static const bool sIsAdded = AddFacility(EMoment::Picture, &Gui::Clear) && AddFacility(EMoment::SceneGone, &Forget) && AddFacility(EMoment::Restart, &Forget);
