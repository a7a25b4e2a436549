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

/// The rooms that a doorway near the point joins, and how far it has come from one to the other. False when there is none, or no light
static bool FindWayThrough(const Vec3 &inPoint, const Room *&outBehind, const Room *&outAhead, float &outPart)
{
	static constexpr float cReach = 0.8f;
	for (const Doorway *doorway : sDoorways)
	{
		const Pose &pose = doorway->GetObject().GetPose();
		const Vec2 half = doorway->m_Size * 0.5f;
		if ((inPoint - pose.m_Position).GetLengthSquared() > half.x * half.x + half.y * half.y + cReach * cReach) continue;
		const Vec3 place = pose.ToLocal(inPoint), way = pose.m_Rotation * cForward * cReach;
		if (std::abs(place.x) > half.x || std::abs(place.y) > half.y || std::abs(place.z) > cReach) continue;
		outBehind = Room::At(pose.m_Position - way);
		outAhead = Room::At(pose.m_Position + way);
		outPart = 0.5f + place.z / (2 * cReach);
		if (outBehind != nullptr && outAhead != nullptr && outBehind->m_Probes && outAhead->m_Probes) return true;
	}
	return false;
}

LightProbe Room::GetLightAt(const Vec3 &inPoint, bool &outIsBaked)
{
	const Room *behind, *ahead;
	float part;
	outIsBaked = true;
	if (FindWayThrough(inPoint, behind, ahead, part)) return behind->m_Probes->GetAt(inPoint) * (1 - part) + ahead->m_Probes->GetAt(inPoint) * part;
	const Room *const room = At(inPoint);
	outIsBaked = room != nullptr && room->m_Probes;
	return outIsBaked? room->m_Probes->GetAt(inPoint) : LightProbe{ ToLight(Picture::GetAmbient()) };
}

Mirror *Room::GetMirrorAt(const Vec3 &inPoint, float &outClearness)
{
	const Room *behind, *ahead;
	float part;
	const bool isBetween = FindWayThrough(inPoint, behind, ahead, part);
	const Room *const room = !isBetween? At(inPoint) : part < 0.5f? behind : ahead;
	outClearness = isBetween? std::abs(2 * part - 1) : 1;
	return room != nullptr? room->m_Mirror.Get() : nullptr;
}
