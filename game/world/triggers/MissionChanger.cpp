#include "game/world/triggers/MissionChanger.h"
#include "game/core/Physics.h"
#include "game/core/levels/LevelLoader.h"
#include "game/core/levels/Mission.h"
#include "game/player/PlayerStatus.h"
#include "game/world/Wiring.h"

COMPONENT(MissionChanger, .m_Operations = { OPERATION(MissionChanger, ChangeLevel), OPERATION(MissionChanger, DoOneShot) });

void MissionChanger::OnCreated()
{
	HideOwnRenderer(*this);
	if (m_Level == LevelLoaderData::Levels::NONE) m_Level = Mission::GetNext(PlayerStatus::CurrentLevel);
	if (m_Level != LevelLoaderData::Levels::NONE) return;
	SetEnabled(false);
	throw std::runtime_error("No level specified in MissionChanger!");
}

void MissionChanger::OnEntered(const Contact &inContact)
{
	if (Physics::IsOn(Physics::LayerMask::Player, inContact.GetOther())) ChangeLevel();
}

void MissionChanger::ChangeLevel()
{
	if (m_Used || m_Level == LevelLoaderData::Levels::NONE) return;
	m_Used = true;
	LevelLoader::FinishLevelAndShowStats(m_Level);
}
