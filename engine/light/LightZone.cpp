#include "engine/light/LightZone.h"
#include "engine/core/World.h"
#include "engine/light/LightGroup.h"
#include <map>
#include <numeric>
#include <set>

namespace
{
	class ZoneFinder
	{
	public:
		explicit		ZoneFinder(const std::vector<Room *> &inRooms);
		void			Add(Renderer &inRenderer);
		void			Add(const Light &inLamp);
		void			Add(const Doorway &inDoorway);
		std::vector<LightZone> Finish(int &outNumSheets);

	private:
		int				IndexOf(const Room *inRoom) const;					///< -1 for a room that isn't baked now
		int				FindOwner(const Renderer &inRenderer, const Bounds &inBounds) const;
		void			AddZonesAt(const Bounds &inBounds, std::set<int> &ioZones) const;

		const std::vector<Room *> &m_Rooms;
		std::vector<int> m_ZoneOf;											///< The zone of each room
		std::vector<LightZone> m_Zones;										///< One for each room. It is empty if the room belongs to another room's zone
		std::vector<std::vector<Renderer *>> m_Inside;						///< For each room, its renderers that lie in only one zone
		std::map<std::pair<int, std::set<int>>, std::vector<Renderer *>> m_Between;	///< Renderers that reach into several zones, by their room and these zones
	};
}

ZoneFinder::ZoneFinder(const std::vector<Room *> &inRooms) : m_Rooms(inRooms), m_ZoneOf(inRooms.size()), m_Zones(inRooms.size()), m_Inside(inRooms.size())
{
	std::iota(m_ZoneOf.begin(), m_ZoneOf.end(), 0);
	for (const Doorway *doorway : Doorway::GetAll())
	{
		const int behind = IndexOf(doorway->GetRoom(-1)), ahead = IndexOf(doorway->GetRoom(1));
		if (doorway->m_IsOpen && behind >= 0 && ahead >= 0) std::ranges::replace(m_ZoneOf, int(m_ZoneOf[ahead]), int(m_ZoneOf[behind]));
	}
}

int ZoneFinder::IndexOf(const Room *inRoom) const
{
	const auto found = std::ranges::find(m_Rooms, inRoom);
	return found != m_Rooms.end()? int(found - m_Rooms.begin()) : -1;
}

/// Returns the index of the room above the renderer in the tree, or otherwise of a room that the renderer reaches into; -1 if there is none, or if this room
/// isn't baked now
int ZoneFinder::FindOwner(const Renderer &inRenderer, const Bounds &inBounds) const
{
	const Room *room = inRenderer.GetObject().GetAbove<Room>();
	if (room == nullptr) room = Room::At(inBounds.GetCenter());
	if (room != nullptr) return IndexOf(room);
	for (const Room *other : m_Rooms)
		if (other->GetBounds().Overlaps(inBounds)) return IndexOf(other);
	return -1;
}

void ZoneFinder::AddZonesAt(const Bounds &inBounds, std::set<int> &ioZones) const
{
	static constexpr Vec3 cHalfWall{ 0.3f, 0, 0.3f };
	const Bounds reach{ inBounds.m_Min - cHalfWall, inBounds.m_Max + cHalfWall };
	for (size_t i = 0; i < m_Rooms.size(); ++i)
		if (m_Rooms[i]->Overlaps(reach)) ioZones.insert(m_ZoneOf[i]);
}

static bool IsDoorFrame(const Bounds &inBounds)
{
	static constexpr float cThickest = 1.2f;
	const Vec3 size = inBounds.m_Max - inBounds.m_Min;
	if (std::min(size.x, size.z) > cThickest) return false;
	return std::ranges::any_of(Doorway::GetAll(), [&](const Doorway *inDoorway) { return inBounds.Contains(inDoorway->GetObject().GetPosition()); });
}

void ZoneFinder::Add(Renderer &inRenderer)
{
	const SceneObject &object = inRenderer.GetObject();
	const bool moves = object.GetAbove<KeepsLight>() != nullptr;
	if (!inRenderer.IsLive() || !inRenderer.m_Mesh || inRenderer.m_LightMap >= 0 || !(inRenderer.m_IsStatic || moves)) return;
	if (inRenderer.m_Mesh->m_IsOnlyDrawn) return;							// An earlier bake has made this mesh from others
	const Bounds bounds = inRenderer.GetBounds();
	const int owner = FindOwner(inRenderer, bounds);
	if (owner < 0) return;
	std::set<int> zones{ m_ZoneOf[owner] };
	if (moves || object.GetAbove<Room>() == nullptr || IsDoorFrame(bounds)) AddZonesAt(bounds, zones);
	if (zones.size() == 1) m_Inside[owner].push_back(&inRenderer);
	else m_Between[{ owner, zones }].push_back(&inRenderer);
}

/// Adds the lamp to the zone of its room. A directional lamp, or one without a room, is added to every zone within its range
void ZoneFinder::Add(const Light &inLamp)
{
	const Vec3 at = inLamp.GetObject().GetPosition();
	const Room *room = Room::At(at);
	if (room == nullptr) room = inLamp.GetObject().GetAbove<Room>();
	const float range = inLamp.m_Kind == ELight::Directional? 1e9f : inLamp.m_Range;
	std::set<int> zones;
	if (room == nullptr || inLamp.m_Kind == ELight::Directional) AddZonesAt({ at - Vec3{ range, range, range }, at + Vec3{ range, range, range } }, zones);
	else if (IndexOf(room) >= 0) zones.insert(m_ZoneOf[IndexOf(room)]);
	for (const int zone : zones) m_Zones[zone].m_Lamps.push_back(&inLamp);
}

void ZoneFinder::Add(const Doorway &inDoorway)
{
	const Vec3 at = inDoorway.GetObject().GetPosition();
	std::set<int> zones;
	AddZonesAt({ at, at }, zones);
	for (const int zone : zones) m_Zones[zone].m_ClosedDoorways.push_back(&inDoorway);
}

std::vector<LightZone> ZoneFinder::Finish(int &outNumSheets)
{
	using EKind = LightZone::Sheet::EKind;
	outNumSheets = 0;
	for (size_t i = 0; i < m_Rooms.size(); ++i) m_Zones[m_ZoneOf[i]].m_Sheets.push_back({ EKind::Room, outNumSheets++, m_Rooms[i], m_Inside[i] });
	for (const auto &[key, renderers] : m_Between)
	{
		const auto &[owner, zones] = key;
		for (const int zone : zones)
			m_Zones[zone].m_Sheets.push_back({ zone == m_ZoneOf[owner]? EKind::Shared : EKind::Guest, outNumSheets, m_Rooms[owner], renderers });
		++outNumSheets;
	}
	std::erase_if(m_Zones, [](const LightZone &inZone) { return inZone.m_Sheets.empty(); });
	return std::move(m_Zones);
}

std::vector<LightZone> LightZone::Find(const std::vector<Room *> &inRooms, int &outNumSheets)
{
	ZoneFinder finder(inRooms);
	for (MeshRenderer *renderer : World::FindAll<MeshRenderer>()) finder.Add(*renderer);
	for (const Light *light : Light::GetAll())
		if (light->m_IsBaked) finder.Add(*light);
	for (const Doorway *doorway : Doorway::GetAll())
		if (!doorway->m_IsOpen) finder.Add(*doorway);
	return finder.Finish(outNumSheets);
}
