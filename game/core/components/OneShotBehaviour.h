#pragma once
#include "engine/core/Component.h"

/// Does one thing each time something fires it, such as a trigger or a mission's script
class OneShotBehaviour : public Component
{
public:
	virtual void		DoOneShot() = 0;
};
