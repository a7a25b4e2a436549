#pragma once
#include "engine/core/Event.h"

/// The answer to a search. Always one that leads from start to end; when the end can't be reached it leads as near as it can
struct FoundPath
{
	Vec3				m_Start;
	std::vector<Vec3>	m_Points;											///< Without the start; empty when there is no walkable ground near it
	bool				m_IsWhole = false;
};

/// Asks for ways over the walkable ground of the loaded scenes: layer AIGround, less layer AIObstacle
class PathSeeker final : public Component
{
public:
	void				Search(const Vec3 &inFrom, const Vec3 &inTo);		///< Answered some frames later, always. A new search replaces an unanswered one
	bool				IsSearching() const									{ return m_IsSearching; }

	Event<void (FoundPath &)> OnFound;

private:
	friend class PathFinder;

	Vec3				m_From, m_To;
	bool				m_IsSearching = false;
};
