#pragma once
#include "engine/picture/Room.h"
#include "engine/sound/AudioSource.h"
#include "engine/tween/Tween.h"

/// Opens for whoever comes into the trigger volume on its object, and closes when nobody has been there for a while
class SlidingDoor : public Component
{
public:
	FIELD(Ref<SceneObject>, m_Leaf);										///< What moves
	FIELD(Ref<SceneObject>, m_OtherLeaf);									///< Moves the other way
	FIELD(Ref<Doorway>, m_Doorway);											///< What is behind a closed door isn't drawn
	FIELD(Ref<AudioSource>, m_Sound);
	FIELD(Vec3, m_Way, 0, 2.4f, 0);											///< From where it stands when it is closed
	FIELD(Vec3, m_Turn);													///< For one on hinges: degrees about its own axes
	FIELD(float, m_Duration, 0.5f);
	FIELD(float, m_OpenFor, 1.5f);											///< Seconds after the last visitor
	FIELD(bool, m_IsOpen, false);

	void			Open();

private:
	void			OnCreated() override;
	void			OnInside(const Contact &inContact) override;
	Task			LetThrough();
	Tween &			Slide(float inOpen);
	void			Place();

	TaskID			m_LettingThrough;
	Tween			m_Slide;
	Pose			m_Closed, m_OtherClosed;
	float			m_Open = 0;												///< 0 to 1
	double			m_ClosesAt = 0;
	bool			m_IsClosing = false;
};
