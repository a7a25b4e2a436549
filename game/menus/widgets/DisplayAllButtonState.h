#pragma once
#include "engine/core/SceneObject.h"

/// Lists gamepads, held keys and pushed sticks on the screen, to find out what a device sends
class DisplayAllButtonState : public Component
{
public:
	static std::vector<std::string> GetLines();

private:
	void				OnGui() override;
};
