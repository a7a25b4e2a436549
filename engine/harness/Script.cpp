#include "engine/harness/Script.h"
#include "engine/core/Resource.h"
#include "engine/core/Text.h"
#include <algorithm>
#include <stdexcept>

Words::Words(std::string_view inLine)
{
	for (std::string_view rest = Trim(inLine); !rest.empty() && rest[0] != '#'; rest = Trim(rest))
	{
		const bool isQuoted = rest[0] == '"';
		if (isQuoted) rest.remove_prefix(1);
		const size_t end = rest.find_first_of(isQuoted? "\"" : " \t");
		if (isQuoted && end == rest.npos) throw std::runtime_error("a quotation mark is missing");
		m_Words.push_back({ std::string(rest.substr(0, end)), isQuoted });
		rest.remove_prefix(std::min(rest.size(), end == rest.npos? end : end + 1));
	}
}

bool Words::IsNumber() const
{
	double number;
	return !IsEnd() && !IsQuoted() && FromText(m_Words[m_Next].m_Text, number);
}

std::string Words::Take(std::string_view inWhat)
{
	if (IsEnd()) throw std::runtime_error(Text(inWhat, " is missing"));
	return m_Words[m_Next++].m_Text;
}

double Words::TakeNumber(std::string_view inWhat)
{
	const std::string word = Take(inWhat);
	double number;
	if (!FromText(word, number)) throw std::runtime_error(Text(inWhat, " can't be \"", word, "\""));
	return number;
}

double Words::TakeSeconds(std::string_view inAfter, double inElse)
{
	if (!TakeIf(inAfter)) return inElse;
	const double seconds = TakeNumber("the number of seconds");
	if (seconds < 0) throw std::runtime_error("time doesn't run backwards");
	return seconds;
}

static std::function<void (Rehearsal &)> ReadStep(Words &ioWords)
{
	const std::string name = ioWords.Take("a step");
	const auto verb = std::find_if(GetVerbs().begin(), GetVerbs().end(), [&](const Verb &inVerb) { return inVerb.m_Name == name; });
	if (verb == GetVerbs().end())
	{
		std::string names;
		for (const Verb &known : GetVerbs()) names.append(names.empty()? "" : ", ").append(known.m_Name);
		throw std::runtime_error(Text("no step \"", name, "\"; there are: allow, play, ", names));
	}
	try
	{
		auto play = verb->m_Read(ioWords);
		if (!ioWords.IsEnd()) throw std::runtime_error(Text("\"", ioWords.Take(""), "\" is too much"));
		return play;
	}
	catch (const std::exception &e) { throw std::runtime_error(Text(e.what(), "; it goes: ", verb->m_Form)); }
}

std::string Script::Find(const std::string &inName)
{
	const std::string file = Resources::FindFile("Rehearsals/" + inName, "txt");
	return Resources::ReadFile(file.empty()? inName : file);
}

void Script::Add(const Script &inScript)
{
	m_Steps.insert(m_Steps.end(), inScript.m_Steps.begin(), inScript.m_Steps.end());
	m_Allowed.insert(m_Allowed.end(), inScript.m_Allowed.begin(), inScript.m_Allowed.end());
}

static Script ReadOther(const std::string &inName)
{
	static int sDepth = 0;
	struct Level { Level() { ++sDepth; } ~Level() { --sDepth; } } level;
	if (sDepth > 16) throw std::runtime_error(inName + " plays itself");
	return Script(Script::Find(inName), inName);
}

Script::Script(std::string_view inText, std::string_view inName, int inFirstLine)
{
	std::string problems;
	for (int line = inFirstLine; !inText.empty(); ++line)
	{
		const std::string_view text = TakePart(inText, '\n');
		const std::string place = Text(inName, ":", line);
		try
		{
			Words words(Trim(text));
			if (words.TakeIf("allow")) m_Allowed.push_back(words.Take("the text of an error"));
			else if (words.TakeIf("play")) Add(ReadOther(words.Take("a script")));
			else if (!words.IsEnd()) m_Steps.push_back({ place, std::string(Trim(text)), ReadStep(words) });
		}
		catch (const std::exception &e) { problems += Text(problems.empty()? "" : "\n", place, ": ", e.what()); }
	}
	if (!problems.empty()) throw std::runtime_error(problems);
}

std::vector<std::string> Script::List(const std::string &inFolder)
{
	std::vector<std::string> names;
	for (const auto &file : std::filesystem::directory_iterator(inFolder))
		if (file.path().extension() == ".txt") names.push_back(file.path().stem().string());
	std::ranges::sort(names);
	return names;
}
