#include "engine/picture/Room.h"
#include "engine/picture/Light.h"
#include "engine/picture/Picture.h"

COMPONENT(Room);
COMPONENT(Doorway);

static std::vector<Room *> sRooms;
static std::vector<Doorway *> sDoorways;

void Room::OnEnabled() { sRooms.push_back(this); }
void Room::OnDisabled() { std::erase(sRooms, this); }
void Doorway::OnEnabled() { sDoorways.push_back(this); }
void Doorway::OnDisabled() { std::erase(sDoorways, this); }
const std::vector<Room *> &Room::GetAll() { return sRooms; }
const std::vector<Doorway *> &Doorway::GetAll() { return sDoorways; }

Bounds Room::GetBounds() const
{
	Bounds bounds;
	bounds.Add(m_Center - m_Size / 2);
	bounds.Add(m_Center + m_Size / 2);
	return bounds.GetMoved(GetObject().GetPose());
}

Room *Room::At(const Vec3 &inPoint)
{
	Room *best = nullptr;
	float least = 1e30f;
	for (Room *room : sRooms)
	{
		const Bounds bounds = room->GetBounds();
		const Vec3 size = bounds.GetExtents();
		if (const float volume = size.x * size.y * size.z; volume < least && bounds.Contains(inPoint)) { best = room; least = volume; }
	}
	return best;
}

LightProbe Room::GetLightAt(const Vec3 &inPoint, bool &outIsBaked)
{
	const Room *const room = At(inPoint);
	outIsBaked = room != nullptr && room->m_Probes;
	return outIsBaked? room->m_Probes->GetAt(inPoint) : LightProbe{ ToLight(Picture::GetAmbient()) };
}
