#pragma once
#include "engine/core/Component.h"

/// Does one thing each time it is fired: by a trigger, by a mission's script
class OneShotBehaviour : public Component
{
public:
	virtual void		DoOneShot() = 0;
};
