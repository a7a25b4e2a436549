#include "engine/core/Clock.h"
#include "engine/core/Task.h"
#include "game/enemies/brain/ZombieBrain.h"
#include "game/enemies/movement/AIAgent.h"
#include "game/perception/GroupManager.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include <deque>

/// Makes enemies cut off a player who runs in circles: they go to places that the player will pass. Otherwise the player could outrun all enemies until the
/// mission's time is over
class Interception : public Component
{
	void				OnFirstRun() override								{ StartTask(this, Watch()); }
	Task				Watch();
	int					FindRound() const;
	void				CutOff(ZombieBrain &ioEnemy, int inRound) const;

	std::deque<Vec3>	m_Trail;											///< The player's positions, one every cStep seconds, the latest first
};
COMPONENT(Interception);

static constexpr float cStep = 0.5f;										// Seconds
// Shortest and longest time for one round of the player's circle, as numbers of cSteps
static constexpr int cShortestRound = 10, cLongestRound = 40;

/// Returns the time that the player needs for one round of their circle, as a number of cSteps. Returns 0 when the player doesn't run in circles
int Interception::FindRound() const
{
	// cSamePlace: metres within which two positions count as the same. cRuns: lowest speed that counts as running, in metres a second
	static constexpr float cSamePlace = 3, cRuns = 3;
	float covered = 0;
	for (int i = 1; i < int(m_Trail.size()); ++i)
	{
		covered += GetDistance(m_Trail[i - 1], m_Trail[i]);
		const bool isBack = i >= cShortestRound && GetDistance(m_Trail[i], m_Trail[0]) < cSamePlace;
		if (isBack && covered > cRuns * cStep * float(i)) return i;
	}
	return 0;
}

/// Sends the enemy to the first place on the player's circle that it reaches before the player, unless the player will soon meet the enemy anyway
void Interception::CutOff(ZombieBrain &ioEnemy, int inRound) const
{
	static constexpr float cNear = 8;										// Metres
	const SceneObject &player = PlayerStatus::m_Player->GetObject();
	const Vec3 from = ioEnemy.GetObject().GetPosition(), way = from - player.GetPosition();
	const bool isMetAnyway = way.GetLength() < cNear && way.Dot(player.GetForward()) > 0;
	if (isMetAnyway) return;

	const float speed = ioEnemy.GetObject().Need<AIAgent>().m_MaxSpeed;
	for (int steps = 1; steps < inRound; ++steps)
	{
		const Vec3 &place = m_Trail[inRound - steps];
		if (GetDistance(from, place) < speed * cStep * float(steps)) return ioEnemy.LieInWait(place, cStep * 2);
	}
}

Task Interception::Watch()
{
	std::vector<IBrain *> enemies;
	for (;; co_await Seconds(cStep))
	{
		if (!PlayerStatus::m_Player || !PlayerStatus::m_Player->IsActive()) continue;
		m_Trail.push_front(PlayerStatus::m_Player->GetObject().GetPosition());
		if (m_Trail.size() > cLongestRound) m_Trail.pop_back();
		const int round = FindRound();
		if (round == 0) continue;
		GroupManager::GetAgents(enemies, GroupManager::Side::Enemy);
		for (IBrain *enemy : enemies)
			if (ZombieBrain *const brain = dynamic_cast<ZombieBrain *>(enemy); brain != nullptr && brain->IsActive()) CutOff(*brain, round);
	}
}
