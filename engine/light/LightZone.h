#pragma once
#include "engine/picture/Light.h"
#include "engine/picture/Renderer.h"
#include "engine/picture/Room.h"

/// Rooms that share their light through open doorways; mostly a single room. A zone is baked and cached by itself
struct LightZone
{
	/// Renderers with one light map. What stands between zones, such as a door, has a sheet that each of them adds its light to
	struct Sheet
	{
		enum class EKind { Room, Shared, Guest };							///< A shared sheet is a guest in all zones but that of its room

		EKind			m_Kind;
		int				m_Number;											///< Among all sheets of all zones
		Room *			m_Room;
		std::vector<Renderer *> m_Renderers;
	};

	static std::vector<LightZone> Find(const std::vector<Room *> &inRooms, int &outNumSheets);

	std::vector<Sheet>	m_Sheets;
	std::vector<const Light *> m_Lamps;
	std::vector<const Doorway *> m_ClosedDoorways;
};
