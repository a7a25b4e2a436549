#include "tools/kit/sounds/Course.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "tools/kit/sounds/Track.h"

bool ReadNote(std::string_view inText, float &outHertz)
{
	static constexpr std::string_view cNames = "C D EF G A B";				// A letter for each half tone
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

bool Course::Read(std::string_view inText)
{
	std::vector<Point> points;
	do
	{
		std::string_view point = TakePart(inText, '>');
		Point &read = points.emplace_back(Point{ -1, 0 });
		if (!ReadValue(TakePart(point, '@'), read.m_Value)) return false;
		if (!point.empty() && !FromText(Trim(point), read.m_At)) return false;
	}
	while (!inText.empty());
	if (points[0].m_At < 0) points[0].m_At = 0;
	m_Points = points;
	return true;
}

std::string Course::Write() const
{
	std::string text;
	for (const Point &point : m_Points) text += Text(text.empty()? "" : " > ", point.m_Value, point.m_At > 0? Text("@", point.m_At) : "");
	return text;
}

/// From high to low in even steps for the ear, unless one of them is 0
static float Between(float inFrom, float inTo, float inPart)
{
	return inFrom > 0 && inTo > 0? inFrom * std::pow(inTo / inFrom, inPart) : inFrom + (inTo - inFrom) * inPart;
}

std::vector<float> Course::Draw(size_t inCount) const
{
	std::vector<Point> points = m_Points;
	if (points.back().m_At < 0) points.back().m_At = float(inCount) / Track::cRate;
	for (size_t i = 1, before = 0; i < points.size(); ++i)
		if (points[i].m_At >= 0)
		{
			for (size_t j = before + 1; j < i; ++j) points[j].m_At = points[before].m_At + (points[i].m_At - points[before].m_At) * float(j - before) / float(i - before);
			before = i;
		}
	std::vector<float> values(inCount, points.back().m_Value);
	constexpr size_t cStep = 16;											// Samples that are reckoned in one go
	size_t next = 1;
	float last = points[0].m_Value;
	for (size_t i = 0; i < inCount; i += cStep)
	{
		const float at = float(i + cStep) / Track::cRate;
		while (next < points.size() && points[next].m_At <= at) ++next;
		if (next == points.size() && last == points.back().m_Value) break;
		const Point &from = points[next - 1], &to = points[std::min(next, points.size() - 1)];
		const float value = next == points.size()? to.m_Value : Between(from.m_Value, to.m_Value, std::clamp((at - from.m_At) / (to.m_At - from.m_At), 0.0f, 1.0f));
		for (size_t j = 0; j < cStep && i + j < inCount; ++j) values[i + j] = last + (value - last) * float(j + 1) / cStep;
		last = value;
	}
	return values;
}

struct CourseType final : FieldType
{
	bool		Read(void *outValue, std::string_view inText, FieldReader *) const override			{ return static_cast<Course *>(outValue)->Read(inText); }
	std::string	Write(const void *inValue) const override											{ return static_cast<const Course *>(inValue)->Write(); }
	void		Copy(void *outTo, const void *inFrom) const override								{ *static_cast<Course *>(outTo) = *static_cast<const Course *>(inFrom); }
	std::string	GetExpected() const override														{ return "a number or a note, or several as in 600 > 90@0.05 > 40"; }
};
template <> const FieldType &TypeOf<Course>() { static const CourseType type; return type; }
