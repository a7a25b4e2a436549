#include "engine/picture/Texture.h"
#include <cstring>
#include <stdexcept>
#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#pragma clang diagnostic ignored "-Wunused-function"
#include <stb_image.h>
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#include <stb_image_write.h>

RESOURCE(Texture, "png jpg tga");

static constexpr uint32_t cMagenta = 0xFFFF00FF, cBlack = 0xFF000000;

Texture::Texture()
{
	static constexpr int cSize = 64, cCheck = 8;
	SetSize(cSize, cSize);
	for (int i = 0; i < cSize * cSize; ++i) m_Pixels[i] = (i / cSize / cCheck + i % cSize / cCheck) & 1? cBlack : cMagenta;
}

void Texture::Load(const std::string &inFile) { Decode(Resources::ReadFile(inFile)); }

void Texture::Decode(std::string_view inBytes)
{
	int width, height, channels;
	const std::unique_ptr<stbi_uc, void (*)(void *)> pixels(stbi_load_from_memory(reinterpret_cast<const stbi_uc *>(inBytes.data()), int(inBytes.size()), &width, &height, &channels, 4), &stbi_image_free);
	if (pixels == nullptr) throw std::runtime_error(stbi_failure_reason());
	SetSize(width, height);
	std::memcpy(m_Pixels.data(), pixels.get(), m_Pixels.size() * sizeof(uint32_t));
}

bool Texture::Save(const std::string &inFile) const { return stbi_write_png(inFile.c_str(), m_Width, m_Height, 4, m_Pixels.data(), 0) != 0; }

void Texture::SetSize(int inWidth, int inHeight)
{
	m_Width = inWidth;
	m_Height = inHeight;
	m_Pixels.assign(size_t(inWidth) * inHeight, 0);
	MarkChanged();
}

RenderTexture::RenderTexture(int inWidth, int inHeight)
{
	m_Pixels.clear();
	m_Width = inWidth;
	m_Height = inHeight;
	m_Wrap = EWrap::Clamp;
	m_HasMips = false;
}
