#pragma once
#include "engine/core/SceneObject.h"
#include <span>

/// Sends a behaviour message, such as "MESSAGE_ON", to what a device is wired to, in order. A target on which nobody takes it is an error in the log
void SendBehaviourMessage(const Component &inSender, std::string_view inName, std::span<const Ref<SceneObject>> inTargets);

/// Zones and stations may have a renderer that shows their volume while a level is built
void HideOwnRenderer(const Component &inZone);
