#pragma once
#include "engine/core/SceneObject.h"

/// Lists gamepads, busy keys and pushed sticks over the picture: for finding out what a device sends
class DisplayAllButtonState : public Component
{
public:
	static std::vector<std::string> GetLines();

private:
	void				OnGui() override;
};
