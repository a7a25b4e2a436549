#pragma once
#include "engine/picture/Picture.h"
#include <string>
#include <vector>

class Room;

/// The light that stands still. It is baked for all rooms of a scene as soon as that is seen, and kept in files until anything that it depends on changes.
/// Below its Room, a renderer with m_IsStatic gets light and is joined with others; KeepsLight and LightGroup (LightGroup.h) tell of doors, and of lamps that can fail
namespace BakedLight
{
	void				Bake();												///< For all rooms that have none yet. Only worlds without a picture need to ask for it
	void				SetFolders(std::vector<std::string> inFolders);		///< Of the files: read from any, written into the first that takes them. None: nothing is kept

	// ---- Groups of lamps
	std::vector<std::string> GetGroups();									///< All but the nameless one, which always shines
	void				SetWeight(const std::string &inGroup, float inWeight);	///< 1: as it was baked; 0: off. Their lamps and what glows follow. Seen in the next picture
	float				GetWeight(const std::string &inGroup);

	// ---- For who switches or blends versions by own means
	int					GetLightMap(const Room &inRoom);					///< Its place in Picture::GetLightMaps(); -1 without light
	Picture::LightMap	MakeLightMap(const Room &inRoom, const std::vector<std::string> &inGroups);	///< As if only these groups shone, and the nameless one
}
