#pragma once
#include "engine/core/Field.h"

/// A value that may change while it sounds: "600", or "600 > 90" over its whole length, or "600 > 90@0.05 > 40" with 90 reached after 0.05 s.
/// "600~30" is up to 30 more or less, each time anew; "A2" is the pitch of a note
class Course
{
public:
						Course(float inValue = 0)							: m_Points{ { 0, inValue } } { }
	bool				Read(std::string_view inText);
	std::string			Write() const;
	float				Get() const											{ return m_Points[0].m_Value; }	///< At its beginning
	std::vector<float>	Draw(size_t inCount) const;							///< A value for each sample

private:
	struct Point { float m_At, m_Value; };									///< -1: evenly between those around
	std::vector<Point>	m_Points;
};

template <> const FieldType &TypeOf<Course>();

bool					ReadNote(std::string_view inText, float &outHertz);	///< "A4" is 440; "C#3", "Bb2"
