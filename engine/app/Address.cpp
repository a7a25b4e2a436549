#include "engine/app/Address.h"
#include <SDL.h>
#include <algorithm>
#include <cctype>

static bool StartsWith(std::string_view inText, std::string_view inStart)
{
	return inText.size() > inStart.size() && std::equal(inStart.begin(), inStart.end(), inText.begin(),
		[](char inA, char inB) { return inA == std::tolower(uint8_t(inB)); });
}

/// The text may come from a file or a server, and some systems pass an address to a shell script. So characters that an address doesn't need, such as quotes
/// and spaces, are percent-encoded
std::string MakeAddress(std::string_view inText)
{
	static constexpr std::string_view cPlain = "-._~:/?#[]@&=+,%", cDigits = "0123456789ABCDEF";
	std::string address;
	if (!StartsWith(inText, "http://") && !StartsWith(inText, "https://")) return address;
	for (const char c : inText)
		if (const uint8_t code = uint8_t(c); code < 128 && (std::isalnum(code) || cPlain.find(c) != cPlain.npos)) address += c;
		else address.append({ '%', cDigits[code >> 4], cDigits[code & 15] });
	return address;
}

bool OpenInBrowser(const std::string &inAddress) { return SDL_OpenURL(inAddress.c_str()) == 0; }
