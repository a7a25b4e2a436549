#pragma once
#include "tools/pilot/RoutePlanner.h"

/// Remembers the rounds, loot and health stations that the pilot has seen, and picks the one that he needs
class SupplyFinder
{
public:
	explicit			SupplyFinder(const RoutePlanner &inPlanner)			: m_Planner(inPlanner) { }

	void				Update();											///< Each frame
	std::optional<Vec3>	GetErrand() const;									///< Where he wants to fetch something
	void				GiveUp()											{ m_Errand = nullptr; }
	bool				m_KnowsAll = false;									///< As a regular knows an arena
	bool				m_WantsHealing = true;

private:
	struct Supply
	{
		Ref<Component>	m_Source;
		bool			m_WasSeen = false;
		PilotTimer		m_Tried;
	};

	void				Survey();
	void				Choose();

	const RoutePlanner &m_Planner;
	std::vector<Supply>	m_Supplies;
	Ref<Component>		m_Errand;
	PilotTimer			m_Surveyed, m_Chosen, m_Patience;
};
