#pragma once
#include "engine/core/Field.h"

/// A value that may change while it sounds: "600", or "600 > 90" over its whole length, or "600 > 90@0.05 > 40" with 90 reached after 0.05 s.
/// "600~30" is up to 30 more or less, each time anew; "A2" is the pitch of a note
class Envelope
{
public:
						Envelope(float inValue = 0)							: m_Points{ { 0, inValue } } { }
	bool				Read(std::string_view inText);
	std::string			Write() const;
	float				Get() const											{ return m_Points[0].m_Value; }	///< At its beginning
	bool				IsConstant() const									{ return m_Points.size() == 1; }

private:
	friend class EnvelopeRun;

	struct Point { float m_At, m_Value; };									///< -1: evenly between those around
	std::vector<Point>	m_Points;
};

/// Gives an envelope's value for one sample after the other
class EnvelopeRun
{
public:
						EnvelopeRun(const Envelope &inEnvelope, size_t inLength);
	float				Get(float inSeconds) const;
	float				Next()
	{
		if (m_Left == 0) GoOn();
		--m_Left;
		return m_Value += m_Step;
	}

private:
	void				GoOn();

	std::vector<Envelope::Point> m_Points;
	size_t				m_Done = 0;
	int					m_Left = 0;											///< Samples until it is reckoned anew
	float				m_Value, m_Step = 0;
};

template <> const FieldType &TypeOf<Envelope>();
