#include "engine/font/Lettering.h"
#include "engine/core/Text.h"
#include "engine/font/UIFont.h"
#include "engine/picture/Renderer.h"

COMPONENT(Lettering, .m_Operations = { OPERATION(Lettering, SetText) });

void Lettering::OnCreated()
{
	static const MaterialValue cLetters("_Letters");
	Renderer &renderer = GetObject().Add<MeshRenderer>();
	renderer.m_Mesh = m_Mesh = new Mesh;
	const Res<Material> material = Resources::Load<Material>("Materials/Letters");
	material->SetTexture(cLetters, UIFont::GetSheet());
	renderer.m_Materials = { material };
	Write();
}

void Lettering::OnLate() { if (m_Sheet != UIFont::GetSheetState()) Write(); }	// Writes the text anew when its letters may have moved in the texture

void Lettering::SetText(std::string inText)
{
	m_Text = std::move(inText);
	if (m_Mesh) Write();
}

void Lettering::Write()
{
	UIFont &font = *UIFont::GetDefault();
	float width = 0;
	for (std::string_view rest = m_Text; !rest.empty(); )
	{
		const uint32_t letter = TakeLetter(rest);
		width += font.GetGlyph(letter).m_Advance;
		font.Paint(letter);
	}
	const float size = m_Width > 0 && width * m_Size > m_Width? m_Width / width : m_Size;

	Mesh &mesh = *m_Mesh;
	mesh = { };
	Vec2 pen{ -width / 2, -0.5f };
	for (std::string_view rest = m_Text; !rest.empty(); )
	{
		const UIFont::Glyph &glyph = font.GetGlyph(TakeLetter(rest));
		const uint32_t first = uint32_t(mesh.m_Positions.size());
		const Vec2 least = pen + glyph.m_Min, most = pen + glyph.m_Max;
		pen.x += glyph.m_Advance;
		if (glyph.m_Min == glyph.m_Max) continue;
		for (int corner = 0; corner < 4; ++corner)
		{
			const bool isRight = corner == 2 || corner == 3, isLow = corner == 0 || corner == 3;
			mesh.m_Positions.push_back(Vec3{ isRight? most.x : least.x, isLow? -most.y : -least.y, 0 } * size);
			mesh.m_UVs.push_back({ isRight? glyph.m_PictureMax.x : glyph.m_PictureMin.x, isLow? glyph.m_PictureMax.y : glyph.m_PictureMin.y });
			mesh.m_Colors.push_back(m_Color.Pack());
		}
		for (const uint32_t corner : { 0, 1, 2, 0, 2, 3 }) mesh.m_Indices.push_back(first + corner);
	}
	mesh.m_Parts = { { 0, uint32_t(mesh.m_Indices.size()) } };
	mesh.MarkChanged();
	m_Sheet = UIFont::GetSheetState();
}
