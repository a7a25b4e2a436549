#pragma once
#include "engine/picture/Picture.h"
#include <string>
#include <vector>

/// The light that stands still. It is baked as soon as a scene is seen, and kept in files room by room, until something in that room changes.
/// Below its Room, a renderer with m_IsStatic gets light and is joined with others; KeepsLight and LightGroup (LightGroup.h) tell of doors,
/// and of lamps that can fail
namespace BakedLight
{
	void				Bake();							///< Bakes the light of all rooms that have none yet. Only worlds without a picture need to ask for it
	/// Folders for the files of light: they are read from any, and written into the first that takes them. None: nothing is kept
	void				SetFolders(std::vector<std::string> inFolders);

	// ---- Groups of lamps
	bool				HasGroup(const std::string &inGroup);
	/// 1: as it was baked; 0: off. The group's lamps and glowing surfaces follow. It shows in the next picture
	void				SetWeight(const std::string &inGroup, float inWeight);
	float				GetWeight(const std::string &inGroup);
}
