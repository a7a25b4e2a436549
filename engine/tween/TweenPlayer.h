#pragma once
#include "engine/tween/Tween.h"

ENUM(EMotion, Move, Turn, Scale)

/// A tween told by a scene or a template
struct NamedTween : TweenOptions
{
	FIELD(std::string, m_Name);
	FIELD(EMotion, m_Motion, EMotion::Move);
	FIELD(Vec3, m_To);														///< Local: a place, Euler angles or a scale
	FIELD(float, m_Seconds, 1);												///< Of one loop
	FIELD(Ref<SceneObject>, m_Object);										///< None: the player's own
	FIELD(bool, m_PlaysAtOnce, false);

	Tween				m_Tween;											///< From the player's created step on; kept when it has ended
};

/// Doors, fans and lifts without a class of their own. Several tweens may share a name: all of them act
class TweenPlayer final : public Component
{
public:
	FIELD(std::vector<NamedTween>, m_Tweens);

	void				Play(const std::string &inName);					///< Goes on after a pause; one that has ended begins again from its start value
	void				Pause(const std::string &inName);

private:
	void				OnCreated() override;
	void				OnDestroyed() override;
};
