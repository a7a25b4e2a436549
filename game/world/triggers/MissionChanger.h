#pragma once
#include "engine/physics/PhysicsWorld.h"
#include "game/core/components/OneShotBehaviour.h"
#include "game/core/levels/LevelLoaderData.h"

/// The exit of a level: ends the mission when the player walks into it, or when it is fired
class MissionChanger : public OneShotBehaviour
{
public:
	FIELD(LevelLoaderData::Levels, m_Level, LevelLoaderData::Levels::NONE);	///< The level that follows, if not the story's next one
	FIELD(bool, m_Used);

	void				ChangeLevel();										///< Only the first call has an effect
	void				DoOneShot() override								{ ChangeLevel(); }

private:
	void				OnCreated() override;
	void				OnEntered(const Contact &inContact) override;
};
