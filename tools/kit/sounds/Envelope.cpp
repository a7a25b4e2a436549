#include "tools/kit/sounds/Envelope.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "tools/kit/sounds/Track.h"

/// Reads the frequency of a note such as "C#3" or "Bb2". "A4" is 440 Hz
static bool ReadNote(std::string_view inText, float &outHertz)
{
	static constexpr std::string_view cNames = "C D EF G A B";				// One character for each semitone
	const size_t name = inText.empty() || inText[0] == ' '? cNames.npos : cNames.find(inText[0]);
	if (name == cNames.npos) return false;
	inText.remove_prefix(1);
	const int step = inText.starts_with('#')? 1 : inText.starts_with('b')? -1 : 0;
	if (step != 0) inText.remove_prefix(1);
	int octave;
	if (!FromText(inText, octave)) return false;
	outHertz = 440 * std::exp2((float(name) + step - 9) / 12 + octave - 4);
	return true;
}

static bool ReadValue(std::string_view inText, float &outValue)
{
	const std::string_view middle = Trim(TakePart(inText, '~'));
	float spread = 0;
	if (!FromText(middle, outValue) && !ReadNote(middle, outValue)) return false;
	if (!inText.empty() && !FromText(Trim(inText), spread)) return false;
	if (spread != 0) outValue += Random::Range(-spread, spread);
	return true;
}

bool Envelope::Read(std::string_view inText)
{
	std::vector<Point> points;
	do
	{
		std::string_view point = TakePart(inText, '>');
		Point &read = points.emplace_back(Point{ -1, 0 });
		if (!ReadValue(TakePart(point, '@'), read.m_Value)) return false;
		if (!point.empty() && !ReadValue(point, read.m_At)) return false;
	}
	while (!inText.empty());
	if (points[0].m_At < 0) points[0].m_At = 0;
	m_Points = points;
	return true;
}

std::string Envelope::Write() const
{
	std::string text;
	for (const Point &point : m_Points) text += Text(text.empty()? "" : " > ", point.m_Value, point.m_At > 0? Text("@", point.m_At) : "");
	return text;
}

/// Interpolates by equal factors, which sound even, or linearly if one of the values isn't above 0
static float Between(float inFrom, float inTo, float inPart)
{
	return inFrom > 0 && inTo > 0? inFrom * std::pow(inTo / inFrom, inPart) : inFrom + (inTo - inFrom) * inPart;
}

EnvelopeRun::EnvelopeRun(const Envelope &inEnvelope, size_t inLength) : m_Points(inEnvelope.m_Points), m_Value(m_Points[0].m_Value)
{
	if (m_Points.back().m_At < 0) m_Points.back().m_At = float(inLength) / Track::cRate;
	for (size_t next = 1, before = 0; next < m_Points.size(); ++next)
	{
		if (m_Points[next].m_At < 0) continue;
		const float from = m_Points[before].m_At, seconds = m_Points[next].m_At - from;
		for (size_t i = before + 1; i < next; ++i) m_Points[i].m_At = from + seconds * float(i - before) / float(next - before);
		before = next;
	}
}

float EnvelopeRun::Get(float inSeconds) const
{
	const auto next = std::find_if(m_Points.begin() + 1, m_Points.end(), [inSeconds](const Envelope::Point &inPoint) { return inPoint.m_At > inSeconds; });
	const Envelope::Point &from = next[-1];
	return next == m_Points.end()? from.m_Value : Between(from.m_Value, next->m_Value, (inSeconds - from.m_At) / (next->m_At - from.m_At));
}

void EnvelopeRun::GoOn()
{
	m_Left = 16;
	m_Done += m_Left;
	m_Step = m_Points.size() == 1? 0 : (Get(float(m_Done) / Track::cRate) - m_Value) / float(m_Left);
}

struct EnvelopeType final : FieldType
{
	static Envelope &	Of(void *inValue)									{ return *static_cast<Envelope *>(inValue); }
	static const Envelope &Of(const void *inValue)							{ return *static_cast<const Envelope *>(inValue); }

	bool				Read(void *outValue, std::string_view inText, FieldReader *) const override	{ return Of(outValue).Read(inText); }
	std::string			Write(const void *inValue) const override			{ return Of(inValue).Write(); }
	void				Copy(void *outTo, const void *inFrom) const override	{ Of(outTo) = Of(inFrom); }
	std::string			GetExpected() const override						{ return "a number or a note, or several as in 600 > 90@0.05 > 40"; }
};
template <> const FieldType &TypeOf<Envelope>() { static const EnvelopeType type; return type; }
