#pragma once

/// Without a graphics card, the world is drawn with fewer pixels while frames take too long. It tells with how many
class FramePace
{
public:
	/// The time that a frame took, without any wait for the next one. A rough picture may have still fewer pixels
	void				Add(double inMilliseconds, bool inMayBeRough = false);
	float				GetWorldPart() const								{ return cParts[m_Step]; }	///< Of the window's width and height

	static inline bool	sIsKept = false;									///< Where a game is played. Tests and tools see all pixels

private:
	static constexpr float cParts[] = { 1, 0.9f, 0.8f, 0.72f, 0.6f, 0.5f };
	static constexpr int cLast = 3, cLastRough = 5;

	int					m_Step = 0;
	int					m_NumSlow = 0, m_NumFast = 0;
};
