#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "tools/kit/Maker.h"
#include "tools/kit/sounds/Filter.h"
#include "tools/kit/sounds/SoundRecipe.h"
#include "tools/kit/sounds/Source.h"
#include <map>
#include <stdexcept>

// ---- What a recipe can tell

namespace
{
	ENUM(EScale, Minor, Major)

	struct Music
	{
		FIELD(float, tempo, 90);											///< Beats a minute
		FIELD(int, beats, 4);												///< In a bar
		FIELD(int, bars, 16);
		FIELD(Envelope, key, 146.83f);										///< Its first step
		FIELD(EScale, scale, EScale::Minor);
		FIELD(std::string, roots, "1");										///< Of each bar's chord, again and again
		FIELD(float, loudness, -22);										///< Of its loudest 3 s
		FIELD(float, roomSeconds, 2.5f);									///< All play in the same room
		FIELD(float, roomDull, 3500);

		float			GetBar() const										{ return float(beats) * 60 / tempo; }	///< In seconds
	};

	/// Plays one {pitch} for one {length}. Filters and loudness may change over the whole piece
	struct Instrument : SoundElement
	{
		FIELD(std::string, name);
		FIELD(float, tail, 0.5f);											///< Seconds that a note rings on
		FIELD(int, takes, 1);												///< A note is played in so many ways, in turn
		FIELD(float, room, 0.2f);											///< How much the room answers
	};

	struct Part
	{
		FIELD(std::string, instrument);
		FIELD(std::string, bars);											///< "1-8, 17-24"; all when not told
		FIELD(int, grid, 8);												///< Steps in a bar
		FIELD(int, octave, 0);
		FIELD(bool, follows, true);											///< Its notes count from the bar's root, else from the key
		FIELD(Envelope, loud, 1);												///< From the first to the last bar of each stretch
	};
}

// ---- Playing it

class Orchestra
{
public:
						Orchestra(std::shared_ptr<const SceneText> inText) : m_Text(std::move(inText)), m_Reader(m_Text, { }), m_Music(m_Reader.GetRoot<Music>()), m_Dry(GetLength(m_Music), 2, true), m_Wet(m_Dry), m_Own(m_Dry) { }
	Track				Play();

private:
	struct Note { float m_Pitch; int m_Steps; float m_Loud; };

	static size_t		GetLength(const Music &inMusic)						{ return size_t(std::lround(double(inMusic.GetBar()) * std::max(inMusic.bars, 1) * Track::cRate)); }
	void				Play(const pugi::xml_node &inInstrument);
	void				Play(const pugi::xml_node &inInstrument, const Instrument &inSound, const pugi::xml_node &inPart, const Part &inHow, Track &ioOnto);
	void				Play(const pugi::xml_node &inInstrument, const Instrument &inSound, const Note &inNote, float inStep, size_t inAt, Track &ioOnto);
	float				GetPitch(std::string_view inNote, int inRoot, int inOctave) const;
	int					GetRoot(int inBar) const;

	std::shared_ptr<const SceneText> m_Text;
	SoundReader			m_Reader;
	Music				m_Music;
	Track				m_Dry, m_Wet;										///< What is heard, and what the room answers to
	Track				m_Own;												///< Of the instrument whose turn it is
	std::map<std::string, Track> m_Played;									///< Its notes
	int					m_Take = 0;
};

static int ReadNumber(std::string_view inText, const char *inWhat)
{
	int number;
	if (!FromText(Trim(inText), number)) throw std::runtime_error(Text("\"", inText, "\" is no ", inWhat));
	return number;
}

static std::vector<std::string_view> GetWords(std::string_view inText)
{
	std::vector<std::string_view> words;
	while (!(inText = Trim(inText)).empty())
	{
		words.push_back(inText.substr(0, inText.find_first_of(" \t\n")));
		inText.remove_prefix(words.back().size());
		if (words.back() == "|") words.pop_back();							// Only for the eye
	}
	return words;
}

int Orchestra::GetRoot(int inBar) const
{
	const std::vector<std::string_view> roots = GetWords(m_Music.roots);
	return roots.empty()? 1 : ReadNumber(roots[inBar % roots.size()], "step of the scale");
}

/// "3" is the third step from the root, "2b" and "4#" lie beside the scale, "8" is an octave up; "x" is for drums
float Orchestra::GetPitch(std::string_view inNote, int inRoot, int inOctave) const
{
	static constexpr int cSteps[][7] = { { 0, 2, 3, 5, 7, 8, 10 }, { 0, 2, 4, 5, 7, 9, 11 } };
	int beside = 0;
	if (inNote.ends_with('b')) beside = -1;
	if (inNote.ends_with('#')) beside = 1;
	if (beside != 0) inNote.remove_suffix(1);
	const int step = (inNote == "x"? 1 : ReadNumber(inNote, "note")) + inRoot - 2 + 7 * 8;	// Never below 0
	const int tones = cSteps[int(m_Music.scale)][step % 7] + (step / 7 - 8 + inOctave) * 12 + beside;
	return m_Music.key.Get() * std::exp2(float(tones) / 12);
}

void Orchestra::Play(const pugi::xml_node &inInstrument, const Instrument &inSound, const Note &inNote, float inStep, size_t inAt, Track &ioOnto)
{
	const int take = ++m_Take % std::max(inSound.takes, 1);
	const auto [found, isNew] = m_Played.try_emplace(Text(inNote.m_Pitch, ' ', inNote.m_Steps, ' ', inStep, ' ', take), Track(1, 1, false));
	if (isNew)
	{
		Parameters parameters;
		const float seconds = inStep * float(inNote.m_Steps);
		parameters.m_Values = { { "pitch", Text(inNote.m_Pitch) }, { "length", Text(seconds) } };
		found->second = Track(size_t((seconds + inSound.tail) * Track::cRate), 2, false);
		SoundReader(m_Text, parameters).PlayAll(inInstrument, found->second);
	}
	ioOnto.Add(found->second, inAt, inSound.pan, inNote.m_Loud);
}

void Orchestra::Play(const pugi::xml_node &inInstrument, const Instrument &inSound, const pugi::xml_node &inPart, const Part &inHow, Track &ioOnto)
{
	const std::vector<std::string_view> words = GetWords(inPart.child_value());
	if (words.empty() || inHow.grid < 1) return;
	const float step = m_Music.GetBar() / float(inHow.grid);
	const std::string all = Text("1-", m_Music.bars);
	for (std::string_view stretches = inHow.bars.empty()? all : inHow.bars; !stretches.empty(); )
	{
		std::string_view stretch = TakePart(stretches, ',');
		const int from = ReadNumber(TakePart(stretch, '-'), "bar") - 1, to = stretch.empty()? from + 1 : ReadNumber(stretch, "bar"), steps = (to - from) * inHow.grid;
		if (from < 0 || to > m_Music.bars || to <= from) throw std::runtime_error(Text("it has the bars 1 to ", m_Music.bars));
		const EnvelopeRun louds(inHow.loud, size_t(float(steps) * step * Track::cRate));
		for (int i = 0; i < steps; ++i)
		{
			std::string_view word = words[i % words.size()];
			if (word == "." || word == "-") continue;
			Note note{ 0, 1, louds.Get(float(i) * step) };
			while (i + note.m_Steps < steps && words[(i + note.m_Steps) % words.size()] == "-") ++note.m_Steps;
			if (word.ends_with('!')) { note.m_Loud *= 1.5f; word.remove_suffix(1); }
			const size_t at = size_t(double(m_Music.GetBar()) * (from + double(i) / inHow.grid) * Track::cRate);
			while (!word.empty())
			{
				note.m_Pitch = GetPitch(TakePart(word, '+'), inHow.follows? GetRoot(from + i / inHow.grid) : 1, inHow.octave);
				Play(inInstrument, inSound, note, step, at, ioOnto);
			}
		}
	}
}

void Orchestra::Play(const pugi::xml_node &inInstrument)
{
	const Instrument sound = m_Reader.Get<Instrument>(inInstrument);
	m_Played.clear();
	for (std::vector<float> &channel : m_Own.m_Channels) std::fill(channel.begin(), channel.end(), 0.0f);
	for (const pugi::xml_node &element : m_Text->GetRoot().children("part"))
		if (sound.name == element.attribute("instrument").value())
			try { Play(inInstrument, sound, element, m_Reader.Get<Part>(element), m_Own); }
			catch (const std::exception &e) { m_Reader.Error(element, e.what()); }
	ShapeTrack(sound, m_Own);
	m_Dry.Add(m_Own, 0);
	m_Wet.Add(m_Own, 0, 0, sound.room);
}

Track Orchestra::Play()
{
	const pugi::xml_node root = m_Text->GetRoot();
	for (const pugi::xml_node &element : root.children())
	{
		const std::string_view name = element.name();
		if (name == "instrument") Play(element);
		else if (name == "part" && !root.find_child_by_attribute("instrument", "name", element.attribute("instrument").value())) m_Reader.Error(element, "there is no such instrument");
		else if (name != "part" && element.type() == pugi::node_element) m_Reader.Error(element, "music has instruments and parts");
	}
	Reverb room(m_Music.roomSeconds, m_Music.roomDull, 2);
	for (int pass = 0; pass < 2; ++pass)									// Its beginning knows its end
		for (size_t i = 0; i < m_Dry.GetLength(); ++i)
		{
			room.Push(m_Wet.m_Channels[0][i], m_Wet.m_Channels[1][i]);
			if (pass == 0) continue;
			m_Dry.m_Channels[0][i] += room.m_Left;
			m_Dry.m_Channels[1][i] += room.m_Right;
		}
	SetLoudness(m_Dry, m_Music.loudness, 3);
	return m_Dry;
}

static void Make(const std::string &inRecipe, const std::string &inTo)
{
	Random::Seed(1);
	SaveTrack(Orchestra(SceneText::Read(inRecipe, "music")).Play(), inTo + ".ogg", 0.4);
}
static const bool sIsAdded = AddMaker({ "music", "tools/kit/sounds", &Make, -1 });
