#include "engine/core/Text.h"
#include "tools/kit/Maker.h"
#include "tools/kit/surfaces/Pattern.h"
#include <ft2build.h>
#include FT_FREETYPE_H
#include <stdexcept>

namespace Painting
{

static FT_Face OpenFont(const std::string &inName)
{
	const std::string file = Resources::FindFile(Text("Interface/Fonts/", inName), "ttf otf");
	static FT_Library sLibrary = nullptr;
	static std::map<std::string, FT_Face> sFaces;
	if (file.empty()) throw std::runtime_error(Text("there is no font \"", inName, "\""));
	AddSource(file);
	FT_Face &face = sFaces[file];
	if (sLibrary == nullptr) FT_Init_FreeType(&sLibrary);
	if (face == nullptr && FT_New_Face(sLibrary, file.c_str(), 0, &face) != 0) throw std::runtime_error(Text(file, " is no font"));
	return face;
}

static FT_GlyphSlot LoadLetter(FT_Face inFace, uint32_t inLetter)
{
	if (FT_Load_Char(inFace, inLetter, FT_LOAD_RENDER | FT_LOAD_NO_HINTING) != 0) throw std::runtime_error("a letter can't be drawn");
	return inFace->glyph;
}

namespace
{
	struct Letters : Pattern
	{
		FIELD(std::string, text);
		FIELD(Vec2, at);													///< Upper left corner of the text
		FIELD(float, size, 0.1f);											///< Height of capital letters
		FIELD(float, space, 0);												///< Additional distance between letters
		FIELD(float, width, 0);												///< Above 0: longer text is made smaller to fit into this width
		FIELD(bool, middle, false);											///< If true, "at" is the middle of the text's upper edge
		FIELD(std::string, font, "Play-Bold");

		Grid Make(Sheet &ioSheet) const override
		{
			static constexpr int cTrial = 1000;
			const FT_Face face = OpenFont(font);
			FT_Set_Pixel_Sizes(face, 0, cTrial);
			const float capital = std::max(1.0f, float(LoadLetter(face, 'H')->bitmap.rows)), full = ioSheet.ToPixels(size);
			float height = full, apart = ioSheet.ToPixels(space);
			auto setHeight = [&]() { FT_Set_Char_Size(face, 0, FT_F26Dot6(height * cTrial / capital * 64), 72, 72); return Draw(face, 0, 0, apart, nullptr); };
			float length = setHeight();
			if (const float most = ioSheet.ToPixels(width); width > 0 && length > most)
			{
				height *= most / length;
				apart *= most / length;
				length = setHeight();
			}
			const float left = ioSheet.ToPixels(at.x) - (middle? length / 2 : 0), baseLine = ioSheet.ToPixels(at.y) + (full + height) / 2;
			const Vec2 part{ ioSheet.ToPixels(ioSheet.m_PartSize.x), ioSheet.ToPixels(ioSheet.m_PartSize.y) };
			if (part.x > 0 && (left < 0 || left + length > part.x || baseLine > part.y)) throw std::runtime_error(Text('"', text, "\" is cut off by the border of its part"));
			Grid grid(ioSheet.m_Size);
			Draw(face, ioSheet.ToPixels(ioSheet.m_Corner.x) + left, ioSheet.ToPixels(ioSheet.m_Corner.y) + baseLine, apart, &grid);
			return grid;
		}

		/// Draws the text and returns where it ends
		float Draw(FT_Face inFace, float inX, float inBaseLine, float inSpace, Grid *outGrid) const
		{
			std::string_view rest = text;
			while (!rest.empty())
			{
				const FT_GlyphSlot letter = LoadLetter(inFace, TakeLetter(rest));
				const int left = int(std::lround(inX)) + letter->bitmap_left, top = int(std::lround(inBaseLine)) - letter->bitmap_top;
				if (outGrid != nullptr)
					for (int y = 0; y < int(letter->bitmap.rows); ++y)
						for (int x = 0; x < int(letter->bitmap.width); ++x)
						{
							float &value = outGrid->At(left + x, top + y);
							value = std::max(value, letter->bitmap.buffer[y * letter->bitmap.pitch + x] / 255.0f);
						}
				inX += letter->advance.x / 64.0f + (rest.empty()? 0 : inSpace);
			}
			return inX;
		}
	};
}
static const bool sIsAdded = AddPattern<Letters>("text");

}
