#pragma once
#include "engine/picture/LightProbes.h"
#include "engine/picture/Mirror.h"
#include <string>
#include <vector>

/// The baked light of a room, or of things between rooms, with the light of each group by itself.
/// Light adds up, so it can be shown with any groups, each at any strength
struct RoomLight
{
	struct Group
	{
		int				m_Channel = 0;										///< Index among the channels of its zone
		std::vector<uint32_t> m_Color;										///< Texels as content/Shaders/Surface.glsl reads them
		std::vector<LightProbe> m_Probes;
		std::vector<uint32_t> m_Mirror[Mirror::cLevels][6];
	};
	int					m_Width = 0, m_Height = 0;
	std::vector<uint32_t> m_Direction;										///< The direction from which most of the light comes while all groups shine
	Vec3				m_FirstProbe, m_ProbeStep;
	int					m_ProbeCounts[3] = { };
	Vec3				m_MirrorFrom;
	std::vector<Group>	m_Groups;
};

// ---- Files. The mark of a file is a hash of everything that its light was baked from
/// Returns false when the file is missing, damaged, or has another mark
bool					ReadLight(const std::string &inFile, uint64_t inMark, std::vector<RoomLight> &outRooms);
bool					WriteLight(const std::string &inFile, uint64_t inMark, const std::vector<RoomLight> &inRooms);
