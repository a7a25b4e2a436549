#pragma once
#include "engine/picture/Renderer.h"
#include "game/weapons/ArcheryShooter.h"

/// Is drawn while he holds the button, and shoots when he lets go: the farther it was drawn, the harder
class BowShooter : public ArcheryShooter
{
public:
	CLASS_ENUM(BowState, Empty, Reloading, Reloaded, Pulling, PreparedLow, PreparedMax, PreparedMaxZoomed, Releasing)

	FIELD(std::string, m_BowPull_Resource);									///< Below "Weapons/"
	FIELD(Res<AudioClip>, m_BowPull);

private:
	void				OnEnabled() override;
	void				OnDisabled() override;
	bool				IsEmpty() const override							{ return m_BowState == BowState::Empty; }
	bool				HasJustShot() const override						{ return m_BowState == BowState::Releasing; }
	void				OnBulletPrepared(fp_Bullet &ioBullet) override;
	Task				Act() override;

	BowState			m_BowState = BowState::Empty;
	float				m_LastPowerMul = 1;									///< Of the last shot, from 0.7
};
