#pragma once
#include "game/weapons/damage/Destruction.h"

class fp_FPSCamera;
class fp_FPSPlayer;

/// Everything that a hit does to the player: it shakes his view, shows on the HUD where it
/// came from, and lets him scream. It also keeps his object from being destroyed when he dies
class PlayerIncomingDamage : public Component
{
public:
	FIELD(std::vector<std::string>, m_DeathSounds);							///< Lines of speech, of which one is picked

	float				GetHP() const;
	float				GetMaxHP() const;
	void				SetHP(float inHP);									///< Limited to the greatest possible health
	void				Revive();											///< Also removes the enemies around him
	/// In and after a cut-scene, and in a medical station that heals him, nobody can; else whoever holds him down, if any
	static bool			CanBeHurtBy(const SceneObject *inEnemy);

	STATIC_FIELD(Ref<Component>, m_Shelter);								///< Holds him where he can't defend himself, so nobody may hurt him

private:
	void				OnCreated() override;
	bool				OnDamageReceived(const Destruction::Damage &inDamage);
	void				OnHPSPChanged(Destruction &inSender, float inSP, float inHP);
	bool				OnDestruction(Destruction &inSender, float inDamage, Destruction::DamageType inType);
	void				UpdateHUD(float inHP, float inDamage, Destruction::DamageType inType, const SceneObject &inSource);
	void				Scream();
	void				KillEnemiesAround();
	Task				WakeUp();

	Ref<fp_FPSCamera>	m_PlayerCamera;
	Ref<Destruction>	m_Destruction;
	Ref<fp_FPSPlayer>	m_Player;
	bool				m_IsScreaming = false;
};
