#pragma once
#include "engine/core/SceneObject.h"

/// Loads a weapon's model below the player's camera when he carries it
class WeaponLoaderBase : public Component
{
public:
	CLASS_ENUM(LoadResult, NotLoaded, Loaded, DontWantLoad, Error)

	LoadResult			m_LoadResult = LoadResult::NotLoaded;
	Ref<SceneObject>	m_Weapon;											///< The model
};
