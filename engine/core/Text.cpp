#include "engine/core/Text.h"
#include <charconv>
#include <cmath>

template <class T> static std::string Write(T inValue)
{
	char text[40];
	return { text, std::to_chars(text, text + sizeof(text), inValue).ptr };
}

std::string ToText(double inValue)		{ return Write(inValue); }
std::string ToText(float inValue)		{ return Write(inValue); }
std::string ToText(int64_t inValue)		{ return Write(inValue); }
std::string ToText(uint64_t inValue)	{ return Write(inValue); }

template <class T> static bool Read(std::string_view inText, T &outValue)
{
	T value;
	const std::string_view text = Trim(inText);
	const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
	if (error != std::errc() || end != text.data() + text.size()) return false;
	if constexpr (std::is_floating_point_v<T>)
		if (!std::isfinite(value)) return false;
	outValue = value;
	return true;
}

bool FromText(std::string_view inText, float &outValue)		{ return Read(inText, outValue); }
bool FromText(std::string_view inText, double &outValue)	{ return Read(inText, outValue); }
bool FromText(std::string_view inText, int32_t &outValue)	{ return Read(inText, outValue); }
bool FromText(std::string_view inText, int64_t &outValue)	{ return Read(inText, outValue); }

std::string_view TakePart(std::string_view &ioText, char inSeparator)
{
	const std::string_view part = ioText.substr(0, ioText.find(inSeparator));
	ioText.remove_prefix(std::min(part.size() + 1, ioText.size()));
	return part;
}

std::string_view Trim(std::string_view inText)
{
	const size_t first = inText.find_first_not_of(" \t\r\n");
	return first == inText.npos? std::string_view() : inText.substr(first, inText.find_last_not_of(" \t\r\n") - first + 1);
}

uint32_t TakeLetter(std::string_view &ioText)
{
	const uint8_t first = uint8_t(ioText.front());
	const size_t length = first < 0x80? 1 : first >> 5 == 6? 2 : first >> 4 == 14? 3 : first >> 3 == 30? 4 : 0;
	uint32_t code = length <= 1? first : first & (0x7F >> length);
	for (size_t i = 1; i < length; ++i)
	{
		if (i >= ioText.size() || (uint8_t(ioText[i]) & 0xC0) != 0x80) { ioText.remove_prefix(i); return 0xFFFD; }
		code = code << 6 | (uint8_t(ioText[i]) & 0x3F);
	}
	ioText.remove_prefix(std::max<size_t>(length, 1));
	return length == 0? 0xFFFD : code;
}
