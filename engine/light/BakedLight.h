#pragma once
#include "engine/picture/Picture.h"
#include <string>
#include <vector>

/// The light that stands still. It is baked as soon as a scene is seen, and kept in files room by room, until something in that room changes.
/// Below its Room, a renderer with m_IsStatic gets light and is joined with others; KeepsLight and LightGroup (LightGroup.h) tell of doors, and of lamps that can fail
namespace BakedLight
{
	void				Bake();												///< For all rooms that have none yet. Only worlds without a picture need to ask for it
	void				SetFolders(std::vector<std::string> inFolders);		///< Of the files: read from any, written into the first that takes them. None: nothing is kept

	// ---- Groups of lamps
	bool				HasGroup(const std::string &inGroup);
	void				SetWeight(const std::string &inGroup, float inWeight);	///< 1: as it was baked; 0: off. Their lamps and what glows follow. Seen in the next picture
	float				GetWeight(const std::string &inGroup);
}
