#include "game/core/Checking.h"
#include "game/enemies/boss/BehaviorHackConsole.h"
#include "game/enemies/brain/BodyParts.h"
#include "game/enemies/IBrain.h"
#include "game/enemies/movement/AIController.h"
#include "game/enemies/perception/GroupManager.h"

/// The boss in scripted scenes: nobody takes him for an agent, and only a level's script moves him, through his BehaviorScript
class RuzudoSimpleBrain : public Component, public IBrain
{
public:
	int32_t				GetID() const override								{ return m_BrainID; }
	void				SetID(int32_t inID) override						{ m_BrainID = inID; }
	SceneObject *		GetRootTransform() const override					{ return &GetObject(); }
	SceneObject *		GetChestTransform() const override					{ return m_Body.m_ChestTransform.Get(); }
	SceneObject *		GetHeadTransform() const override					{ return m_Body.m_HeadTransform.Get(); }
	float				GetHP() const override								{ return m_Body.GetHP(); }
	float				GetMaxHP() const override							{ return m_Body.GetMaxHP(); }
	bool				IsActive() const override							{ return m_AIController && m_AIController->IsActive(); }
	void				Notify(IBrain &, IBrainEventType) override			{ }

protected:
	void OnCreated() override
	{
		m_Body = BodyParts::Find(GetObject());
		m_AIController = GetObject().Get<AIController>();
		Checking::NullCheck(m_Body.m_RootDestruction, "Destruction", this);
		Checking::NullCheck(GetObject().Get<BehaviorScript>(), "BehaviorScript", this);
	}

private:
	Ref<AIController>	m_AIController;
	BodyParts			m_Body;
	int32_t				m_BrainID = 0;
};
COMPONENT(RuzudoSimpleBrain);

/// The boss in his fight: an enemy agent who chooses among the behaviours on his object. He never counts as a combatant
class RuzudoTheBossBrain : public RuzudoSimpleBrain
{
	void				OnEnabled() override;
	void				OnFirstRun() override								{ StartTask(this, Think()); }
	void				OnDisabled() override;
	Task				Think();

	PrioritySelector	m_PrioritySelector;
};
COMPONENT(RuzudoTheBossBrain);

static constexpr double cThinkingInterval = 0.25;

void RuzudoTheBossBrain::OnEnabled()
{
	for (Component *component : GetObject().GetComponents())
	{
		PriorityBehaviorBase *const behavior = As<PriorityBehaviorBase>(component);
		const bool isUsable = behavior != nullptr && behavior->IsEnabled();		// One that failed its set-up has disabled itself
		if (isUsable && As<BehaviorCallTurrets>(component) == nullptr) m_PrioritySelector.RegisterObject(behavior);
	}
	GroupManager::Register(*this, GroupManager::Side::Enemy, 0);
}

void RuzudoTheBossBrain::OnDisabled()
{
	m_PrioritySelector = { };
	GroupManager::Unregister(*this);
}

Task RuzudoTheBossBrain::Think()
{
	while (IsEnabled())
	{
		co_await Seconds(cThinkingInterval);
		m_PrioritySelector.Process();
	}
}
