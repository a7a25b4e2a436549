// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/weapons/fp_Shell.h"
#include "engine/core/World.h"

COMPONENT(fp_Shell);

void fp_Shell::OnCreated() { }
void fp_Shell::OnEnabled() { }
void fp_Shell::OnFrame() { }
Task fp_Shell::SoundBounce(Res<AudioClip>) { co_return; }
