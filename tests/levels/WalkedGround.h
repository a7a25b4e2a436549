#pragma once
#include "engine/core/Math.h"
#include <array>
#include <functional>
#include <map>
#include <vector>

class Room;

/// All places of the loaded level to which the player can walk or creep, a short step apart, and the steps between them. Doors count as open
class WalkedGround
{
public:
	struct Place
	{
		Vec3			m_At;
		const Room *	m_Room;
		std::vector<int> m_Next;											///< Over an edge there is no step back
	};

	explicit			WalkedGround(const Vec3 &inStart);					///< The first place
	const std::vector<Place> &GetPlaces() const								{ return m_Places; }

	/// For each place the steps that lead there from the nearest of these, over places that inIsOpen accepts; -1 where none do
	std::vector<int>	CountSteps(const std::vector<int> &inFrom, const std::function<bool (const Place &)> &inIsOpen) const;
	/// For each place: does a way lead from it to the first one, or to one that inIsGoal accepts?
	std::vector<bool>	LeadsTo(const std::function<bool (const Place &)> &inIsGoal) const;

private:
	int					GetPlace(const Vec3 &inAt);							///< Makes it when it is new
	void				AddSteps(int inPlace);

	std::vector<Place>	m_Places;
	std::map<std::array<int, 3>, std::vector<int>> m_ByCell;				///< Several at one cell of the floor plan, one above the other
	std::vector<int>	m_Open;
};
