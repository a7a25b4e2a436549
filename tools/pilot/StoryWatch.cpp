#include "tools/pilot/StoryWatch.h"
#include "engine/core/World.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/sound/AudioSource.h"
#include "game/core/Physics.h"
#include "game/player/PlayerStatus.h"
#include "game/world/objectives/WayFinder.h"

static constexpr double cInterval = 0.1;									// Seconds of game time
static constexpr float cChest = 1.2f;

static std::string Write(const Vec3 &inAt) { return Text(RoundToEven(inAt.x), " ", RoundToEven(inAt.y), " ", RoundToEven(inAt.z)); }

void StoryWatch::Update()
{
	if (!PlayerStatus::m_Player || Clock::Now() < m_NextCheck) return;
	m_NextCheck = Clock::Now() + cInterval;
	CheckTalk();
	if (World::FindFirst<WayFinder>() != nullptr) CheckWay();
}

/// He may look at a wall for a moment, until the way is found anew
void StoryWatch::CheckWay()
{
	static constexpr double cPatience = 3;
	const Vec3 feet = Senses::GetFeet();
	const std::optional<Vec3> marker = WayFinder::GetMarker(feet), next = WayFinder::GetNext(feet);
	const bool isNew = marker && !IsNear(*marker, m_Marker);
	if (marker) m_Marker = *marker;
	RayHit hit;
	const bool isGood = !marker || !PhysicsWorld::Line(Senses::GetEyes(), *next + cUp * cChest, Physics::LayerMask::AllStaticObjects, hit);
	if (isGood || isNew)
	{
		m_LastGoodWay = Clock::Now();
		m_IsWayNoted = false;
	}
	else if (Clock::Now() - m_LastGoodWay > cPatience && !std::exchange(m_IsWayNoted, true))
		Log::Error("From ", Write(feet), " the way to the marker at ", Write(m_Marker), " leads to ", Write(*next), ", behind ", hit.m_Collider->GetObject().GetPath());
}

void StoryWatch::CheckTalk()
{
	static constexpr std::string_view cPrefix = "!SpeechClip_Lines/";		// Not his cries
	static constexpr int cMostChecks = 5;									// One may begin in another's last word
	std::set<std::string> heard;
	for (const AudioSource *source : World::FindAll<AudioSource>())
		if (source->GetObject().GetName().starts_with(cPrefix) && source->IsPlaying()) heard.insert(source->GetObject().GetName().substr(cPrefix.size()));
	if (heard.size() < 2 || ++m_NumHeardTogether[heard] != cMostChecks) return;
	std::string lines;
	for (const std::string &line : heard) lines += " " + line;
	Log::Error("Lines run over each other:", lines);
}
