#include "engine/core/Layers.h"
#include "engine/core/Resource.h"
#include "engine/core/Text.h"
#include "tools/kit/Workshop.h"
#include <cstdio>
#include <filesystem>
#include <unistd.h>

/// kit [CONTENT [MADE]]: turns the recipes in the folder CONTENT into files below the folder MADE. The defaults are content and out/kit
int main(int inNum, char **inTexts)
{
	const std::string content = inNum > 1? inTexts[1] : "content", made = inNum > 2? inTexts[2] : "out/kit";
	if (!std::filesystem::is_directory(content))
	{
		const bool isAsked = content == "--help" || content == "-h";
		std::fputs("kit [CONTENT [MADE]]: turns the recipes in the folder CONTENT (content) into files below MADE (out/kit)\n", isAsked? stdout : stderr);
		return isAsked? 0 : 2;
	}
	Resources::SetRoots({ content, made });
	Layers::Load();
	const bool isSeen = isatty(STDOUT_FILENO);
	int shown = 0;
	const Workshop::Result result = Workshop(content, made).Run([&](int inDone, int inAll)
	{
		if (inDone == shown || !isSeen) return;
		std::printf("\rMaking content: %d of %d ", shown = inDone, inAll);
		std::fflush(stdout);
	});
	if (result.m_NumMade + result.m_NumBad > 0)
		std::printf("%s%d files of content were made%s\n", isSeen? "\r" : "", result.m_NumMade,
			result.m_NumBad > 0? Text(", ", result.m_NumBad, " could not").c_str() : "");
	return result.m_NumBad > 0? 1 : 0;
}
