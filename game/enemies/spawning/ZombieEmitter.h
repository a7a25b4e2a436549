#pragma once
#include "game/enemies/spawning/EmitterBase.h"
#include "game/enemies/spawning/EmitterDefs.h"

/// Emits zombies that stand, crawl, or lie as if dead until they are woken. The battle goes on while it is enabled
class ZombieEmitter : public EmitterBaseCached, public ZombieSetUp
{
public:
	FIELD(bool, m_BlockJumping);

	void				SetSpawnedZombieState(HumanDefs::HumanState inState);	///< Of those that live and have such a transition

protected:
	void				OnEnabled() override;
	void				OnDisabled() override;
	void				OnObjectInstantiated(SceneObject &ioObject) override;
	void				OnObjectSpawned(SceneObject &ioObject) override;
};

/// Makes the zombies of an emitter stand up
class WakeUpZombie : public OneShotBehaviour
{
public:
	FIELD(Ref<ZombieEmitter>, m_TargetEmitter);

	void				DoOneShot() override;

private:
	void				OnCreated() override;
};
