#pragma once

/// Decides with how many pixels the world is drawn. Without a graphics card, their number falls while frames take too long
class FramePace
{
public:
	/// Tells how long a frame took, without the wait for the next one. With inMayBeRough, the number of pixels may fall further
	void				Add(double inMilliseconds, bool inMayBeRough = false);
	/// The fraction of the window's width and height in which the world is drawn
	float				GetWorldPart() const								{ return cParts[m_Step]; }

	/// If false, the world is always drawn at full size, as in most tests and tools
	static inline bool	sIsKept = false;

private:
	static constexpr float cParts[] = { 1, 0.9f, 0.8f, 0.72f, 0.6f, 0.5f };
	static constexpr int cLast = 3, cLastRough = 5;

	int					m_Step = 0;
	int					m_NumSlow = 0, m_NumFast = 0;
};
