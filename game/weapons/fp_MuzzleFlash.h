#pragma once
#include "engine/core/Task.h"
#include "engine/picture/Light.h"
#include "engine/picture/Renderer.h"

/// The flash before a barrel, with its light on the weapon, on what moves, and on the walls
class fp_MuzzleFlash : public Component
{
public:
	CLASS_ENUM(LightCategory, Weapon, DynamicObjects, StaticScene)

	FIELD(int, m_SkipLightFlash);											///< Shots between two that light the walls
	FIELD(float, m_FadeSpeed, 0.075f);										///< In a sixtieth of a second of player time
	FIELD(bool, m_ForceShow);												///< It burns all the time

	void				Shoot();
	void				Show();
	void				SetFadeSpeed(float inSpeed)							{ m_FadeSpeed = inSpeed; }

private:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnFirstRun() override;
	void				OnDisabled() override;
	Task				UpdateMuzzleFlash();
	Ref<Light>			CreateAndSetupLight(const Light &inSource, int inLayers, std::string_view inName);
	void				SwitchLights(bool inOn);

	Ref<Renderer>		m_Renderer;
	Ref<Light>			m_Lights[3];										///< By LightCategory
	Color				m_Color{ 1, 1, 1, 0 };								///< Its alpha is how much of it shows
	int					m_ActualSkipCounter = 0;
	TaskID				m_FadeTask;
	bool				m_FrameRendered = false;							///< Since the last shot
};
