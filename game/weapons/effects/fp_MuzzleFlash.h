#pragma once
#include "engine/picture/Light.h"
#include "engine/picture/Renderer.h"

/// The flash before a barrel, with its light on the weapon, on what moves, and on the walls
class fp_MuzzleFlash : public Component
{
public:
	CLASS_ENUM(LightCategory, Weapon, DynamicObjects, StaticScene)

	FIELD(int, m_SkipLightFlash);											///< Shots between two that light the walls
	FIELD(float, m_LightRadius, 2);											///< Metres, of the lights on walls and on what moves. A small one burns out a door frame
	FIELD(float, m_FadeSpeed, 0.075f);										///< In a sixtieth of a second of player time
	FIELD(bool, m_ForceShow);												///< It burns all the time

	void				Shoot();
	void				Show();
	void				Follow(SceneObject &inMark)							{ m_Mark = &inMark; }	///< It burns there, wherever that moves
	void				SetFadeSpeed(float inSpeed)							{ m_FadeSpeed = inSpeed; }

private:
	void				OnCreated() override;
	void				OnEnabled() override								{ Hide(); }
	void				OnFirstRun() override;
	void				OnLate() override;
	void				OnDisabled() override								{ Hide(); }
	Ref<Light>			CreateAndSetupLight(const Light &inSource, int inLayers, std::string_view inName);
	void				SwitchLight(LightCategory inCategory, bool inOn);
	void				SetOpacity(float inOpacity);
	void				Hide();

	Ref<Renderer>		m_Renderer;
	Ref<SceneObject>	m_Mark;
	Ref<Light>			m_Lights[3];										///< By LightCategory
	Color				m_Color{ 1, 1, 1, 0 };								///< Its alpha is how much of it shows
	int					m_ActualSkipCounter = 0;
	bool				m_FrameRendered = false;							///< Since the last shot
};
