#pragma once
#include "engine/core/Math.h"
#include "engine/core/Resource.h"

struct FT_FaceRec_;

/// A typeface. Its sizes are parts of the height of a line; they are known without a display. The stand-in shows boxes
class UIFont final : public Resource
{
public:
	RESOURCE_CLASS(UIFont);
						~UIFont() override;
	void				Load(const std::string &inFile) override;

	struct Glyph
	{
		float			m_Advance = 0.6f;
		Vec2			m_Min, m_Max;										///< Of its picture, from the pen on the line's upper edge, y down
		Vec2			m_PictureMin, m_PictureMax;							///< In the sheet of all glyphs; equal for a blank
		bool			m_IsDrawn = false;
	};
	const Glyph &		GetGlyph(uint32_t inLetter);						///< With its sizes only
	const Glyph &		GetDrawnGlyph(uint32_t inLetter);					///< With its picture
	float				GetKerning(uint32_t inLeft, uint32_t inRight) const;

	static UIFont &		GetDefault();										///< For labels that name none: "Interface/Fonts/Default"

private:
	Glyph &				Measure(uint32_t inLetter);

	std::string			m_Data;
	FT_FaceRec_ *		m_Face = nullptr;
	float				m_Em = 0.8f, m_Ascent = 0.8f;						///< In lines
	std::vector<Glyph>	m_Latin;											///< By letter; what comes later is rare
	std::vector<std::pair<uint32_t, Glyph>> m_Others;
};
