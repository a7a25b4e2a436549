#include "engine/widgets/UIAtlas.h"
#include "engine/core/SceneFile.h"
#include "engine/picture/Device.h"
#include "engine/picture/Picture.h"
#include "engine/font/UIOutline.h"
#include <utility>

RESOURCE(UIAtlas, "xml");

// ---- The file. Lengths are in units unless their comment names pixels, and y points down

struct PaintedShape
{
	FIELD(std::vector<Vec2>, m_Points);										///< A single point is the centre of a circle
	FIELD(float, m_Round, 0);												///< Grows the shape by this much, with round corners
	FIELD(float, m_Line, 0);												///< If above 0, only a line of this width is painted, along the inner edge
	FIELD(float, m_Glow, 0);												///< Distance beyond its edge over which the shape fades out
	FIELD(Color, m_Color);
};

struct AtlasEntry
{
	FIELD(std::string, m_Name);
	FIELD(Vec2, m_At);														///< Position in m_Picture, in pixels. Painted sprites are placed automatically
	FIELD(Vec2, m_Size);
	FIELD(Vec2, m_BorderMin);
	FIELD(Vec2, m_BorderMax);
	FIELD(std::vector<PaintedShape>, m_Shapes);								///< Painted in this order, each over those before
};

struct AtlasFile
{
	FIELD(Res<Texture>, m_Picture);											///< Null when all sprites are painted
	FIELD(float, m_Detail, 2);												///< Pixels of the picture per unit
	FIELD(std::vector<AtlasEntry>, m_Sprites);
};

// ---- Painting

static void Blend(uint32_t &ioPixel, const Color &inColor, float inCover)
{
	const float before = float(ioPixel >> 24) / 255;
	const float over = inColor.a * inCover;
	const float alpha = over + before * (1 - over);
	if (over <= 0) return;
	uint32_t pixel = uint32_t(alpha * 255 + 0.5f) << 24;
	for (int i = 0; i < 3; ++i)
	{
		const float below = float(ioPixel >> (8 * i) & 255) / 255, above = (&inColor.r)[i];
		pixel |= uint32_t((above * over + below * before * (1 - over)) / alpha * 255 + 0.5f) << (8 * i);
	}
	ioPixel = pixel;
}

static constexpr int cRim = 4;					// Pixels around a sprite that repeat its border: stretched sprites and smaller copies of the texture read them

static void Paint(const PaintedShape &inShape, float inDetail, Texture &ioTexture, int inX, int inY, int inWidth, int inHeight)
{
	if (inShape.m_Points.empty()) return;
	UIOutline outline;
	outline.MoveTo(inShape.m_Points.front());
	for (const Vec2 &point : inShape.m_Points) outline.LineTo(point);
	outline.Close();
	const float pixel = 1 / inDetail, reach = std::abs(inShape.m_Round) + inShape.m_Line + inShape.m_Glow + pixel;
	const std::vector<float> distances = outline.GetDistances({ { pixel / 2, pixel / 2 }, pixel, inWidth, inHeight }, reach);
	for (int y = -cRim; y < inHeight + cRim; ++y)
		for (int x = -cRim; x < inWidth + cRim; ++x)
		{
			float inside = distances[size_t(std::clamp(y, 0, inHeight - 1) * inWidth + std::clamp(x, 0, inWidth - 1))] + inShape.m_Round;
			if (inShape.m_Line > 0) inside = std::min(inside, inShape.m_Line - inside);
			const float glow = inShape.m_Glow > 0? Clamp01(1 + inside / inShape.m_Glow) : 0;
			Blend(ioTexture.m_Pixels[size_t(inY + y) * ioTexture.GetWidth() + inX + x], inShape.m_Color,
				std::max(Clamp01(inside * inDetail + 0.5f), glow * glow * glow));
		}
}

/// Places the sprites side by side in rows, and returns the height of all rows
static int PlaceAll(std::vector<AtlasEntry> &ioSprites, float inDetail, int inWidth)
{
	int x = 0, y = 0, row = 0;
	for (AtlasEntry &sprite : ioSprites)
	{
		const int width = int(std::ceil(sprite.m_Size.x * inDetail)) + 2 * cRim, height = int(std::ceil(sprite.m_Size.y * inDetail)) + 2 * cRim;
		if (x + width > inWidth)
		{
			x = 0;
			y += std::exchange(row, 0);
		}
		sprite.m_At = { float(x + cRim), float(y + cRim) };
		x += width;
		row = std::max(row, height);
	}
	return y + row;
}

static Res<Texture> PaintAll(AtlasFile &ioFile)
{
	static constexpr int cWidth = 1024;
	const int height = std::max(1, PlaceAll(ioFile.m_Sprites, ioFile.m_Detail, cWidth));
	if (!Picture::IsOpen()) return new RenderTexture(cWidth, height);		// Without a display, the texture has a size, but no pixels
	Res<Texture> texture(new Texture);
	texture->SetSize(cWidth, height);
	texture->m_Wrap = EWrap::Clamp;
	std::fill(texture->m_Pixels.begin(), texture->m_Pixels.end(), 0xFFFFFF);	// Edges blend into transparent white, not into black
	for (const AtlasEntry &sprite : ioFile.m_Sprites)
		for (const PaintedShape &shape : sprite.m_Shapes)
			Paint(shape, ioFile.m_Detail, *texture, int(sprite.m_At.x), int(sprite.m_At.y), int(sprite.m_Size.x * ioFile.m_Detail),
				int(sprite.m_Size.y * ioFile.m_Detail));
	texture->MarkChanged();
	return texture;
}

static AtlasFile Read(const std::string &inFile)
{
	const std::shared_ptr<const SceneText> text = SceneText::Read(inFile, "atlas");
	const Parameters none;
	AtlasFile file;
	FieldReader{ *text, none, text->GetRoot(), nullptr, UIAtlas::cClassName }.ReadFields(&file, FieldTable::Make<AtlasFile>(), text->GetRoot());
	return file;
}

// ---- Loading the atlas, and finding its sprites

UIAtlas::UIAtlas() : m_Texture(new Texture), m_Sprites{ { .m_Max = { 1, 1 }, .m_Size = { 64, 64 } } } { }

Res<Texture> UIAtlas::Paint(const std::string &inFile)
{
	AtlasFile file = Read(inFile);
	return PaintAll(file);
}

void UIAtlas::Load(const std::string &inFile)
{
	AtlasFile file = Read(inFile);
	m_IsStandIn = false;
	m_Sprites.clear();
	m_Texture = file.m_Picture? file.m_Picture : PaintAll(file);
	if (!file.m_Picture && Picture::IsOpen())
	{
		Device::Upload(*m_Texture);
		m_Texture->m_Pixels = std::vector<uint32_t>();						// The graphics card has its own copy, and nothing else reads the pixels
	}
	const Vec2 perPixel{ 1.0f / float(m_Texture->GetWidth()), 1.0f / float(m_Texture->GetHeight()) };
	for (const AtlasEntry &entry : file.m_Sprites)
		m_Sprites.push_back({ entry.m_Name, entry.m_At * perPixel, (entry.m_At + entry.m_Size * file.m_Detail) * perPixel, entry.m_Size, entry.m_BorderMin,
			entry.m_BorderMax });
	std::sort(m_Sprites.begin(), m_Sprites.end(), [](const Sprite &inA, const Sprite &inB) { return inA.m_Name < inB.m_Name; });
}

const UIAtlas::Sprite *UIAtlas::GetSprite(std::string_view inName) const
{
	if (m_IsStandIn) return inName.empty()? nullptr : &m_Sprites.front();
	const auto found = std::lower_bound(m_Sprites.begin(), m_Sprites.end(), inName,
		[](const Sprite &inSprite, std::string_view inWanted) { return inSprite.m_Name < inWanted; });
	return found != m_Sprites.end() && found->m_Name == inName? &*found : nullptr;
}
