#pragma once
#include "engine/core/Event.h"
#include "engine/physics/PhysicsWorld.h"

/// Everything that can be damaged: enemies and their limbs, the player, crates, devices. Shields go first, then health. Others listen to its
/// events to do more than break, and may say no.
///
/// Names of objects below it tell what becomes of them: "-" is killed with it, "#" doesn't go over to the broken version, "^" (an action) is
/// switched off as a whole
class Destruction : public Component
{
public:
	CLASS_ENUM(DamageType, Melee, Shot, Explosion, Fire, Electric, Plasma, Physics, Script, ElectricExplosion)

	/// Where and by whom something was hit
	struct HitInfo
	{
						HitInfo(const Contact &inCollision);
						HitInfo(SceneObject *inSource, SceneObject *inTarget, const Vec3 &inPosition, const Vec3 &inDirection, const Vec3 &inNormal);
						HitInfo(SceneObject *inSource, const Vec3 &inDirection, const RayHit &inHitInfo);

		Vec3			m_Position, m_Direction, m_Normal;
		Ref<SceneObject> m_Source, m_Target;
	};

	/// What its listeners are told
	struct Damage
	{
		Destruction &	m_Sender;
		float			m_Damage;											///< After its own multiplier
		DamageType		m_Type;
		float			m_ActualSP, m_ActualHP;								///< Before the hit
		const HitInfo *	m_Source;											///< May be none
		bool			m_IsResent;											///< Came over a link; or health was only set, with a damage of 0
	};

	/// A loose part that flies off
	struct ShrapnelInfo
	{
		FIELD(Ref<RigidBody>, m_Part);
		FIELD(float, m_Velocity, 100);
		FIELD(float, m_VelocityRandom, 10);
		FIELD(Vec3, m_Rotation);											///< Degrees a second
		FIELD(Vec3, m_RotationRandom, 45, 45, 45);
	};

	/// Appears when little health is left
	struct SecondaryActionInfo
	{
		FIELD(Ref<Component>, m_Component);									///< Its object counts
		FIELD(float, m_RemainingHP, 100);
		FIELD(float, m_Random, 1);											///< How likely it is
		bool			m_Fired = false;
	};

	/// Passes hits on: from a limb to the body
	struct SendDamageTo
	{
		FIELD(Ref<Destruction>, m_Target);
		FIELD(float, m_DamageMul, 1);
	};

	/// Two links are equal when they have the same target
	struct SendDamageToComparer
	{
		bool			operator () (const SendDamageTo &inA, const SendDamageTo &inB) const	{ return inA.m_Target == inB.m_Target; }
	};

	FIELD(float, m_MaxHP, 500);
	FIELD(float, m_MaxSP);
	FIELD(float, m_ActualHP, -1);											///< -1: all it can have
	FIELD(float, m_ActualSP, -1);
	FIELD(float, m_DamageMultiplier, 1);									///< A frame after its start the player's strength, or his toughness, comes in
	FIELD(Ref<Collider>, m_SwitchTo);										///< The broken version that takes its place
	FIELD(std::vector<ShrapnelInfo>, m_Shrapnels);
	FIELD(std::vector<SecondaryActionInfo>, m_SecondaryActions);
	FIELD(std::vector<SendDamageTo>, m_SendDamageTo);
	FIELD(float, m_DelayedDestruction);										///< Above 0: it ends by itself so long after each enabling. Game time, as below
	FIELD(float, m_DelayedExplosion);										///< Above 0: an explosion destroys it only so much later
	FIELD(bool, m_CountCollisions, true);									///< Hard contacts damage it
	FIELD(bool, m_IsClient);												///< Takes no hits but SynchronizeDamage

	Event<bool (const Damage &)> OnDamageReceivedEvent;						///< Before the hit counts; any no cancels it
	Event<bool (Destruction &inSender, float inDamage, DamageType inType)> OnDestructionEvent;	///< Its health is gone; any no leaves it standing
	Event<void (Destruction &inSender, float inSP, float inHP)> OnHPSPChangedEvent;

	static void			DoDamage(SceneObject &inTo, float inDamage, DamageType inType, const HitInfo *inSource = nullptr);	///< Nothing for an object without a Destruction
	void				DoDamage(float inDamage, DamageType inType, const HitInfo *inSource = nullptr)	{ OnDamageReceived(inDamage, inType, inSource, false); }
	void				OnDamageReceived(float inDamage, DamageType inType, const HitInfo *inSource, bool inResend);
	void				SynchronizeDamage(float inDamage, DamageType inType);	///< Counts also while it is disabled
	static void			Destroy(SceneObject &inWhat);						///< Outright, if nobody says no
	void				SwitchDestruction(float inRemainingDamage, DamageType inType);	///< Breaks at once; nobody is asked

	float				ActualHP() const									{ return m_ActualHP; }
	float				ActualSP() const									{ return m_ActualSP; }
	float				MaxHP() const										{ return m_MaxHP; }
	float				MaxSP() const										{ return m_MaxSP; }
	void				SetActualHP(float inHP)								{ m_ActualHP = inHP; TellChange(); }
	void				SetActualSP(float inSP)								{ m_ActualSP = inSP; TellChange(); }
	float				IncommingDamageMultiplier() const					{ return m_DamageMultiplier; }
	void				SetIncommingDamageMultiplier(float inMultiplier)	{ m_DamageMultiplier = inMultiplier; }

	static void			QuietActivate(SceneObject &ioObject);				///< Common's, with the Destruction there
	static void			QuietDeactivate(SceneObject &ioObject);
	static void			QuietDeactivateAll(SceneObject &ioObject);			///< With all below it
	void				RelinkChildren(SceneObject *inFrom, SceneObject *inTo);
	static SceneObject *GetTopMostRigidBodyParent(const SceneObject &inObject);	///< Where loose parts go

protected:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnFrame() override;
	void				OnTouched(const Contact &inContact) override;
	void				OnTouching(const Contact &inContact) override;

private:
	struct Hit;

	void				SetUp();
	void				FollowGlobalMultiplier();
	void				TakeHit(float inDamage, Hit &ioHit, bool inResend);
	void				Forward(float inDamage, Hit &ioHit);
	void				DestroyIfDead(float inDamage, DamageType inType);
	void				EndOutright();
	void				Collide(const Contact &inContact, float inDamagePerSpeed);
	void				TellChange();
	void				CheckSecondaryActions();
	void				ThrowParts();
	void				ShowDestruction(float inRemainingDamage, DamageType inType);
	void				HandOverToBroken();
	void				KillMarkedChildren();

	float				m_IsInvulnerable = 0.2f;							///< Seconds of protection left; counted while it is enabled
	float				m_DelayedDestructionCountDown = -1;
	float				m_DelayedExplosionCountDown = -1;					///< -1: none is due
	int					m_FramesToMultiplier = 1;							///< Until the player's strength comes in
	float				m_GlobalMultiplier = 1;								///< The player's strength or toughness in m_DamageMultiplier
	bool				m_IsPrepared = false;
};
