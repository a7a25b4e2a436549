#pragma once
#include "engine/core/Field.h"
#include "engine/picture/Light.h"

/// The light of guns that fire. Light that flashes with each shot makes some people ill, so it shines on between shots that follow each other
class FireLight
{
public:
	void				Add(Light &inLight)									{ m_Lamps.push_back({ &inLight, inLight.m_Intensity }); }
	void				Shoot();
	bool				Update();											///< Once a frame. Returns false once the light has died away
	void				End();												///< It is dark at once

	/// Whether something may light up the room now: at most three do so in a second, whoever asks. What begins in the same frame is one
	static bool			MayFlash();

private:
	struct Lamp { Ref<Light> m_Light; float m_Intensity; };

	float				GetLevel() const;									///< 1: as bright as a single shot
	void				Show(float inLevel) const;

	std::vector<Lamp>	m_Lamps;
	float				m_Level = 0;										///< When the last shot fell
	double				m_LastShot = 0, m_StaysFor = 0;						///< Real seconds, as in all of this class: slow motion doesn't slow the eye
	STATIC_FIELD(std::vector<double>, m_Flashes);							///< When those of the last second began
};
