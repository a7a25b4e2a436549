#pragma once
#include "engine/core/Enum.h"
#include "engine/core/Resource.h"
#include "engine/picture/GpuCopy.h"

ENUM(EWrap, Repeat, Clamp)

/// A picture that materials and widgets show. The stand-in is a checkerboard that nobody can miss
class Texture : public Resource
{
public:
	RESOURCE_CLASS(Texture);
						Texture();
	void				Load(const std::string &inFile) override;
	void				Decode(std::string_view inBytes);					///< Of a PNG, JPEG or TGA file. Throws the reason when they are no good
	void				ReadPixels(std::string_view inBytes);				///< As Decode, for a picture that the display holds already
	bool				Save(const std::string &inFile) const;				///< As JPEG or PNG, by its ending. False when it can't be written
	void				SetSize(int inWidth, int inHeight);					///< Clears it, too
	int					GetWidth() const									{ return m_Width; }
	int					GetHeight() const									{ return m_Height; }
	const std::string &	GetFile() const										{ return m_File; }	///< Empty unless its pixels can be decoded from one
	void				Halve();											///< To half its width and height
	void				MarkChanged()										{ ++m_GpuCopy.m_Version; }	///< After writing to m_Pixels

	std::vector<uint32_t> m_Pixels;											///< Red in the lowest byte; the first row is the top one
	EWrap				m_Wrap = EWrap::Repeat;
	bool				m_HasMips = true;
	bool				m_IsRelief = false;									///< Files called NAME.relief: normals in red and green, gloss in blue

protected:
	friend struct Device;

	int					m_Width = 0, m_Height = 0;
	std::string			m_File;
	GpuCopy				m_GpuCopy;
};

/// A texture that cameras draw into
class RenderTexture final : public Texture
{
public:
						RenderTexture(int inWidth, int inHeight);			///< 16 bits of depth, smooth, clamped, no smaller copies

	bool				m_TellsGlow = false;								///< Its alpha, for what shows it in the world: the last pass then works as on the things themselves. Else it tells what is covered
};
