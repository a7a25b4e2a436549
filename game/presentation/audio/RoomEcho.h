#pragma once
#include "engine/sound/AudioSource.h"

/// What the rooms of a level answer to shots and explosions: a cabin at once, a hall late and long
class RoomEcho : public Component
{
public:
	FIELD(std::vector<Res<AudioClip>>, m_Echoes);							///< From the smallest room to the largest

	static void			Answer(const Vec3 &inPlace);						///< Not to each round of a burst

private:
	void				OnEnabled() override								{ m_THIS = this; }
	const Res<AudioClip> &ChooseFor(const Vec3 &inPlace) const;

	STATIC_FIELD(Ref<RoomEcho>, m_THIS);
	STATIC_FIELD(double, m_NextAnswer, 0);									///< Real time
};
