#include "engine/sound/SoundHeader.h"
#include "engine/sound/SoundFile.h"
#include <optional>

// Bytes in an Ogg page: the positions of three values, and the length of the page's header
static constexpr size_t cFlags = 5, cPosition = 6, cStream = 14, cPageHeader = 27;
// Bytes in the first page of a Vorbis stream: the positions of three values, and the page's length
static constexpr size_t cCodec = 28, cChannels = 39, cRate = 40, cFirstPage = 58;
static constexpr char cEndsStream = 4;

static int64_t ReadLittleEndian(std::string_view inBytes)
{
	uint64_t value = 0;
	for (size_t i = 0; i < inBytes.size(); ++i) value |= uint64_t(uint8_t(inBytes[i])) << 8 * i;
	return int64_t(value);
}

/// Reads the format from the first page, and the length from the last. Opening a decoder takes a millisecond, and a level has hundreds of sounds
static std::optional<SoundHeader> PeekVorbis(std::string_view inPacked)
{
	if (inPacked.size() < cFirstPage || !inPacked.starts_with("OggS") || inPacked.substr(cCodec, 7) != "\1vorbis") return { };
	const std::string_view last = inPacked.substr(inPacked.rfind("OggS"));
	if (last.size() < cPageHeader || (last[cFlags] & cEndsStream) == 0 || last.substr(cStream, 4) != inPacked.substr(cStream, 4)) return { };

	const SoundHeader header{ ReadLittleEndian(last.substr(cPosition, 8)), int(ReadLittleEndian(inPacked.substr(cRate, 4))), uint8_t(inPacked[cChannels]) };
	if (header.m_Rate <= 0 || header.m_Channels == 0) return { };
	return header;
}

SoundHeader SoundHeader::Read(const std::shared_ptr<const std::string> &inPacked)
{
	if (const std::optional<SoundHeader> header = PeekVorbis(*inPacked)) return *header;
	const SoundFile file(inPacked);
	return { file.GetNumFrames(), file.GetRate(), file.GetChannels() };
}
