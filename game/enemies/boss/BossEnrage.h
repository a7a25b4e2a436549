#pragma once
#include "engine/core/SceneObject.h"

class Destruction;

/// In the last part of his fight the boss is in a hurry: he walks faster, and pauses less between the things that he does
class BossEnrage final : public Component
{
public:
	FIELD(float, m_Below, 0.4f);											///< Part of his full health. From then on he stays enraged
	FIELD(float, m_Pauses, 0.6f);											///< Factor on all his pauses
	FIELD(float, m_Speed, 1.3f);											///< Factor on his speeds

	bool				IsEnraged() const									{ return m_IsEnraged; }

private:
	void				OnCreated() override;
	void				OnFrame() override;

	Ref<Destruction>	m_Health;
	bool				m_IsEnraged = false;
};
