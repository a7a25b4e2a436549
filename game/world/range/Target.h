#pragma once
#include "engine/core/Task.h"
#include "engine/sound/AudioClip.h"
#include "engine/tween/Tween.h"
#include "game/perception/IBrain.h"
#include "game/weapons/damage/Destruction.h"

/// A figure for target practice: it falls over instead of breaking, and stands up again. To all other classes it is an enemy
class Target : public Component, public IBrain
{
public:
	FIELD(Ref<SceneObject>, m_Figure);										///< The part that falls. It turns about its lower end
	FIELD(Ref<SceneObject>, m_Chest);										///< Explosions damage the Destruction component of this part
	FIELD(Ref<SceneObject>, m_Head);
	FIELD(Ref<SceneObject>, m_Shield);										///< The shield's model, visible while the target has shield points
	FIELD(float, m_Rest, 5);												///< Seconds for which the target lies on the floor
	FIELD(Res<AudioClip>, m_FallSound);
	FIELD(Res<AudioClip>, m_RiseSound);

	// ---- IBrain
	int32_t				GetID() const override								{ return m_BrainID; }
	void				SetID(int32_t inID) override						{ m_BrainID = inID; }
	SceneObject *		GetRootTransform() const override					{ return &GetObject(); }
	SceneObject *		GetChestTransform() const override					{ return m_Chest.Get(); }
	SceneObject *		GetHeadTransform() const override					{ return m_Head.Get(); }
	float				GetHP() const override								{ return m_Body? m_Body->ActualHP() : 0; }
	float				GetMaxHP() const override							{ return m_Body? m_Body->MaxHP() : 0; }
	bool				IsActive() const override							{ return GetHP() > 0; }
	void				Notify(IBrain &, IBrainEventType) override			{ }

private:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnFirstRun() override								{ OnHPSPChanged(*m_Body, m_Body->ActualSP(), m_Body->ActualHP()); }
	void				OnDisabled() override;
	bool				OnDamageReceived(const Destruction::Damage &inDamage);
	void				OnHPSPChanged(Destruction &inSender, float inSP, float inHP);
	bool				OnDestruction(Destruction &inSender, float inDamage, Destruction::DamageType inType);
	Task				FallAndRise();

	Ref<Destruction>	m_Body;
	TaskID				m_Fall;
	Tween				m_Rocking;
	Vec3				m_Upright;											///< Degrees
	int32_t				m_BrainID = 0;
};
