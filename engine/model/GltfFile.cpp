#include "engine/model/GltfFile.h"
#include "engine/core/Resource.h"
#include "engine/core/Text.h"
#include <charconv>
#include <filesystem>
#include <openssl/evp.h>
#include <stdexcept>

void ThrowMissing(const char *inWhat, int inIndex) { throw std::runtime_error(Text("it has no ", inWhat, " ", inIndex)); }

template <class T> static T ReadAt(const char *inList, size_t inIndex)
{
	T value;
	std::memcpy(&value, inList + inIndex * sizeof(T), sizeof(T));
	return value;
}

// ---- Values

GltfValue GltfValue::operator [] (std::string_view inKey) const
{
	simdjson::dom::element found;
	return m_Element && m_Element->at_key(inKey).get(found) == simdjson::SUCCESS? GltfValue(found) : GltfValue();
}

std::vector<GltfValue> GltfValue::GetItems() const
{
	simdjson::dom::array list;
	if (!m_Element || m_Element->get(list) != simdjson::SUCCESS) return { };
	std::vector<GltfValue> items;
	items.reserve(list.size());
	for (const simdjson::dom::element item : list) items.emplace_back(item);
	return items;
}

int GltfValue::GetIndex() const { return int(std::clamp<int64_t>(Get(int64_t(-1)), -1, INT32_MAX)); }

std::vector<float> GltfValue::GetNumbers() const
{
	std::vector<float> numbers;
	for (const GltfValue &item : GetItems()) numbers.push_back(item.GetNumber(0));
	return numbers;
}

// ---- The file

/// Cuts the first chunk off the rest of a .glb
static std::string_view TakeChunk(std::string_view &ioRest)
{
	static constexpr size_t cHeader = 8;
	if (ioRest.size() < cHeader || ReadAt<uint32_t>(ioRest.data(), 0) > ioRest.size() - cHeader) throw std::runtime_error("it is cut short");
	const std::string_view chunk = ioRest.substr(cHeader, ReadAt<uint32_t>(ioRest.data(), 0));
	ioRest.remove_prefix(cHeader + chunk.size());
	return chunk;
}

GltfFile::GltfFile(const std::string &inFile) : m_File(inFile), m_Bytes(Resources::ReadFile(inFile))
{
	static constexpr size_t cHeader = 12;
	std::string_view json = m_Bytes;
	if (json.starts_with("glTF"))
	{
		std::string_view rest = json.substr(std::min(cHeader, json.size()));
		json = TakeChunk(rest);
		if (!rest.empty()) m_InnerBuffer = TakeChunk(rest);
	}
	simdjson::dom::element root;
	if (const simdjson::error_code error = m_Parser.parse(json.data(), json.size()).get(root)) throw std::runtime_error(simdjson::error_message(error));
	m_Root = GltfValue(root);
	m_Accessors = m_Root["accessors"].GetItems();
	m_Views = m_Root["bufferViews"].GetItems();
	for (const GltfValue &buffer : m_Root["buffers"].GetItems()) m_OuterBuffers.push_back(buffer["uri"]? ReadUri(buffer["uri"].GetText()) : "");
}

/// "my%20logo.png" gives "my logo.png"
static std::string DecodeUri(std::string_view inUri)
{
	std::string name;
	for (size_t i = 0; i < inUri.size(); ++i)
	{
		uint8_t byte = 0;
		const char *const digits = inUri.data() + i + 1;
		const bool isEscape = inUri[i] == '%' && i + 2 < inUri.size() && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2;
		name += isEscape? char(byte) : inUri[i];
		if (isEscape) i += 2;
	}
	return name;
}

static std::string DecodeBase64(std::string_view inText)
{
	std::string bytes(inText.size(), '\0');
	const int size = EVP_DecodeBlock(reinterpret_cast<uint8_t *>(bytes.data()), reinterpret_cast<const uint8_t *>(inText.data()), int(inText.size()));
	if (size < 0) throw std::runtime_error("embedded data isn't base64");
	bytes.resize(size_t(size));
	return bytes;
}

std::string GltfFile::GetFileOf(std::string_view inUri) const
{
	if (inUri.starts_with("data:")) return { };
	return (std::filesystem::path(m_File).parent_path() / DecodeUri(inUri)).lexically_normal().string();
}

std::string GltfFile::ReadUri(std::string_view inUri) const
{
	const std::string file = GetFileOf(inUri);
	return file.empty()? DecodeBase64(inUri.substr(inUri.find(',') + 1)) : Resources::ReadFile(file);
}

std::string_view GltfFile::GetView(int inView) const
{
	const GltfValue &view = GetChecked(m_Views, inView, "buffer view");
	const std::string &outer = GetChecked(m_OuterBuffers, view["buffer"].GetIndex(), "buffer");
	const std::string_view buffer = outer.empty()? m_InnerBuffer : outer;
	return buffer.substr(std::min(view["byteOffset"].GetSize(), buffer.size()), view["byteLength"].GetSize());
}

// ---- Accessors

namespace
{
	struct NumberFormat
	{
		EGltfNumber		m_Type;
		size_t			m_Size;
		float			m_Most;												///< For normalized numbers: the whole number that stands for 1
	};
}
static constexpr NumberFormat cFormats[] = {
	{ EGltfNumber::Float, 4, 1 },
	{ EGltfNumber::Byte, 1, 127 },
	{ EGltfNumber::UnsignedByte, 1, 255 },
	{ EGltfNumber::Short, 2, 32767 },
	{ EGltfNumber::UnsignedShort, 2, 65535 },
	{ EGltfNumber::UnsignedInt, 4, 1 } };

size_t GltfFile::GetNumbersPerItem(int inAccessor) const
{
	static constexpr std::pair<std::string_view, size_t> cTypes[] = { { "SCALAR", 1 }, { "VEC2", 2 }, { "VEC3", 3 }, { "VEC4", 4 }, { "MAT4", 16 } };
	const std::string_view type = GetChecked(m_Accessors, inAccessor, "accessor")["type"].GetText();
	for (const auto &[name, count] : cTypes)
		if (name == type) return count;
	return 0;
}

static bool AreFinite(const char *inFirst, size_t inCount, size_t inStride, size_t inNumbersPerItem)
{
	bool areFinite = true;
	for (size_t item = 0; item < inCount; ++item)
		for (size_t number = 0; number < inNumbersPerItem; ++number) areFinite &= std::isfinite(ReadAt<float>(inFirst + item * inStride, number));
	return areFinite;
}

GltfAccessor GltfFile::GetAccessor(int inAccessor, size_t inNumbersPerItem) const
{
	auto broken = [inAccessor](const char *inHow) { return std::runtime_error(Text("accessor ", inAccessor, " ", inHow)); };
	const GltfValue &from = GetChecked(m_Accessors, inAccessor, "accessor");
	if (from["sparse"]) throw std::runtime_error("sparse accessors aren't understood");
	if (GetNumbersPerItem(inAccessor) != inNumbersPerItem) throw broken("holds something else than it should");
	const NumberFormat *const format = std::ranges::find(cFormats, EGltfNumber(from["componentType"].GetIndex()), &NumberFormat::m_Type);
	if (format == std::end(cFormats)) throw broken("holds an unknown kind of numbers");

	const int view = from["bufferView"].GetIndex();
	std::string_view data = GetView(view);
	data.remove_prefix(std::min(from["byteOffset"].GetSize(), data.size()));
	const size_t itemSize = format->m_Size * inNumbersPerItem;
	const size_t stride = std::max(m_Views[view]["byteStride"].GetSize(), itemSize);
	const size_t numFitting = data.size() < itemSize? 0 : (data.size() - itemSize) / stride + 1;
	const size_t count = from["count"].GetSize();
	if (count > numFitting) throw broken("reaches beyond the data");
	if (format->m_Type == EGltfNumber::Float && !AreFinite(data.data(), count, stride, inNumbersPerItem)) throw broken("holds a number that is not finite");
	return { data.data(), count, stride, format->m_Type, from["normalized"].GetFlag()? 1 / format->m_Most : 1 };
}

int64_t GltfAccessor::GetWhole(size_t inItem, size_t inNumber) const
{
	const char *const item = m_First + inItem * m_Stride;
	switch (m_Type)
	{
	case EGltfNumber::Byte:				return ReadAt<int8_t>(item, inNumber);
	case EGltfNumber::UnsignedByte:		return ReadAt<uint8_t>(item, inNumber);
	case EGltfNumber::Short:			return ReadAt<int16_t>(item, inNumber);
	case EGltfNumber::UnsignedShort:	return ReadAt<uint16_t>(item, inNumber);
	case EGltfNumber::UnsignedInt:		return ReadAt<uint32_t>(item, inNumber);
	case EGltfNumber::Float:			break;
	}
	return -1;
}
