#pragma once
#include "engine/core/SceneObject.h"
#include <span>

/// Sends a behaviour message, such as "MESSAGE_ON", to the objects that a device is connected
/// to, in order. An active target where no component takes the message is logged as an error
void SendBehaviourMessage(const Component &inSender, std::string_view inName, std::span<const Ref<SceneObject>> inTargets);

/// Hides the renderer of a zone or station, which only shows the volume while a level is being built. Does nothing if there is no renderer
void HideOwnRenderer(const Component &inZone);
