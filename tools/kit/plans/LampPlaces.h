#pragma once
#include "engine/light/TriangleTree.h"

class ModelRecipe;

/// Finds places on a ceiling where a lamp hangs clear of ribs, slopes, hoods and whatever else the room's shell has there
class LampPlaces
{
public:
						LampPlaces(const ModelRecipe &inShell, const ModelRecipe &inLamp);
	/// Returns the nearest position where the lamp hangs clear. If there is none nearby, returns inPlace
	Vec3				FindNear(const Vec3 &inPlace) const;

private:
	struct Edge { Vec3 m_From, m_Way; };

	bool				IsClear(const Vec3 &inPlace) const;

	TriangleTree		m_Shell;
	std::vector<Edge>	m_Edges;											///< Edges of the lamp, and lines across it, relative to the point where it hangs
};
