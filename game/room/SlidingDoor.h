#pragma once
#include "engine/sound/AudioSource.h"
#include "engine/tween/Tween.h"

/// Opens for whoever comes into the trigger volume on its object, and closes when nobody has been there for a while
class SlidingDoor : public Component
{
public:
	FIELD(Ref<SceneObject>, m_Leaf);										///< What moves
	FIELD(Ref<AudioSource>, m_Sound);
	FIELD(Vec3, m_Way, 0, 2.4f, 0);											///< From where it stands when it is closed
	FIELD(float, m_Duration, 0.5f);
	FIELD(float, m_OpenFor, 1.5f);											///< Seconds after the last visitor
	FIELD(bool, m_IsOpen, false);

	void			Open();

private:
	void			OnCreated() override;
	void			OnInside(const Contact &inContact) override;
	Task			LetThrough();
	Tween &			Slide(const Vec3 &inTo);

	TaskID			m_LettingThrough;
	Tween			m_Slide;
	Vec3			m_Closed;
	double			m_ClosesAt = 0;
	bool			m_IsClosing = false;
};
