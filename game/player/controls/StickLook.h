#pragma once
#include "engine/core/Field.h"
#include "engine/core/Math.h"

/// How a gamepad's right stick turns the view: slowly at first, fast at the rim, and slower again over an enemy.
/// Speeds are degrees a second at the usual sensitivity
struct StickLook
{
	FIELD(float, m_Speed, 240);												///< At the rim
	FIELD(float, m_Upright, 0.65f);											///< Up and down, as a part of that
	FIELD(float, m_Curve, 1.8f);											///< The power of the push. 1: as far, as fast
	FIELD(float, m_Boost, 1.5f);											///< Who holds it at the rim turns so much faster after a while
	FIELD(float, m_BoostTime, 0.5f);										///< Seconds until then
	FIELD(float, m_OnEnemy, 0.6f);											///< Part of the speed while the sight is on one

	Vec2				GetSpeed(const Vec2 &inPush) const;					///< Without boost and enemies
	Vec2				Turn(const Vec2 &inPush, float inSeconds);			///< Degrees in this frame

private:
	float				m_AtRim = 0;										///< Seconds
};
