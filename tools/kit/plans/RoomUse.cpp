#include "tools/kit/plans/RoomUse.h"
#include "tools/kit/Maker.h"

static RoomUse::Group ReadGroup(RoomUse::EPlace inPlace, std::span<const std::string> inWords, const SourceLine &inLine)
{
	RoomUse::Group group{ inPlace, { }, { } };
	for (std::string_view parts = inWords[0]; !parts.empty(); ) group.m_Variants.push_back({ std::string(TakePart(parts, ',')), inLine });
	group.m_Options.Read(inWords.subspan(1), inLine);
	return group;
}

static std::map<std::string, RoomUse> ReadUses(const std::string &inFile)
{
	using enum RoomUse::EPlace;
	static const std::map<std::string, RoomUse::EPlace> cPlaces
	{
		{ "middle", Middle }, { "wall", Wall }, { "scatter", Scatter }, { "trail", Trail },
	};
	std::map<std::string, RoomUse> uses{ { "none", { } } };
	RoomUse *use = nullptr;
	for (const SourceLine &line : SourceLine::ReadAll(inFile))
	{
		const std::vector<std::string> words = line.GetWords();
		const std::string &verb = words[0];
		if (words.size() < 2) line.Fail("this line reads: use NAME, look VALUES, and VALUES, or middle, wall, scatter or trail, then parts");
		const auto rest = std::span(words).subspan(1);
		if (verb == "use") use = &uses[words[1]];
		else if (use == nullptr) line.Fail("this belongs below a use");
		else if (verb == "look") use->m_Looks.emplace_back().Read(rest, line);
		else if (verb == "and" && !use->m_Looks.empty()) use->m_Looks.back().Read(rest, line);
		else if (cPlaces.contains(verb)) use->m_Groups.push_back(ReadGroup(cPlaces.at(verb), rest, line));
		else line.Fail("\"", verb, "\" begins no line of a use");
	}
	return uses;
}

const RoomUse &RoomUse::Find(const std::string &inName, const SourceLine &inLine)
{
	static const std::string cFile = Resources::FindFile("Deck/Uses", "txt");
	static const std::map<std::string, RoomUse> cUses = ReadUses(cFile);
	AddSource(cFile);
	const auto use = cUses.find(inName);
	if (use == cUses.end()) inLine.Fail("content/Deck/Uses.txt has no use \"", inName, "\"");
	return use->second;
}
