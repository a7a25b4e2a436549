#pragma once
#include "game/weapons/ArcheryShooter.h"

/// One bolt, then it is wound up again
class CrossbowShooter : public ArcheryShooter
{
public:
	CLASS_ENUM(CrossbowState, Empty, Reloading, Reloaded, Fired)

private:
	bool				IsEmpty() const override							{ return m_BowState == CrossbowState::Empty; }
	bool				HasJustShot() const override						{ return m_BowState == CrossbowState::Fired; }
	Task				Act() override;

	CrossbowState		m_BowState = CrossbowState::Empty;
};
