#include <cstring>
#include <random>
#include <string>

// The game takes long to try an input, and most changes of single bytes only break the input's syntax. So two out of three changes try to keep the syntax

extern "C" size_t LLVMFuzzerMutate(uint8_t *ioBytes, size_t inSize, size_t inMaxSize);

static constexpr const char *cDigits = "0123456789";
static constexpr const char *cOddNumbers[] =
	{ "0", "1", "2", "-1", "7", "255", "1000000", "2147483647", "-2147483648", "4294967296", "9223372036854775807", "1e30", "-3e38", "1e-30", "nan", "" };

/// Replaces one or many numbers by the same unusual number. Digits right after a letter stay, since they belong to a name
static void ReplaceNumbers(std::string &ioText, std::minstd_rand &ioChance)
{
	const char *const odd = cOddNumbers[ioChance() % std::size(cOddNumbers)];
	for (uint32_t left = 1 << ioChance() % 7; left > 0 && !ioText.empty(); --left)
	{
		const size_t digit = ioText.find_first_of(cDigits, ioChance() % ioText.size());
		if (digit == ioText.npos) continue;
		const size_t begin = ioText.find_last_not_of("0123456789.-", digit) + 1;
		const size_t end = std::min(ioText.find_first_not_of("0123456789.", digit), ioText.size());
		if (begin == 0 || !std::isalpha(uint8_t(ioText[begin - 1]))) ioText.replace(begin, end - begin, odd);
	}
}

/// Removes or doubles the text between two marks: a line, an attribute, an element's tag, or an item of a list
static void ChangePiece(std::string &ioText, std::minstd_rand &ioChance)
{
	const char mark = "\n <,"[ioChance() % 4];
	const size_t begin = ioText.find(mark, ioChance() % ioText.size());
	if (begin == ioText.npos) return;
	const std::string piece = ioText.substr(begin, ioText.find(mark, begin + 1) - begin);
	ioText.replace(begin, piece.size(), ioChance() % 2 == 0? "" : piece + piece);
}

/// Corrects two lengths that a .glb file contains: that of the whole file, and that of its JSON
static void MendLengths(std::string &ioFile, size_t inOldSize)
{
	static constexpr size_t cJsonBegin = 20;
	if (!ioFile.starts_with("glTF") || ioFile.size() < cJsonBegin) return;
	ioFile.insert(cJsonBegin, (inOldSize - ioFile.size()) % 4, ' ');
	for (const size_t at : { 8, 12 })
	{
		uint32_t length;
		std::memcpy(&length, &ioFile[at], sizeof(length));
		length += uint32_t(ioFile.size() - inOldSize);
		std::memcpy(&ioFile[at], &length, sizeof(length));
	}
}

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t *ioBytes, size_t inSize, size_t inMaxSize, unsigned inSeed)
{
	std::minstd_rand chance(inSeed);
	const uint32_t way = chance() % 3;
	if (way == 0 || inSize == 0) return LLVMFuzzerMutate(ioBytes, inSize, inMaxSize);
	std::string text(ioBytes, ioBytes + inSize);
	if (way == 1) ReplaceNumbers(text, chance);
	else ChangePiece(text, chance);
	MendLengths(text, inSize);
	return text.copy(reinterpret_cast<char *>(ioBytes), inMaxSize);
}
