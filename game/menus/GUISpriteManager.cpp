// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/menus/GUISpriteManager.h"
#include "engine/core/World.h"

COMPONENT(GUISpriteManager);

void GUISpriteManager::RegisterCornerHitSprite(UISprite &, CornerHitSprites::Position) { }
void GUISpriteManager::UnregisterAllCornerHitSprites() { }
void GUISpriteManager::RegisterBloodSprite(UISprite &, BloodSprites::Type) { }
void GUISpriteManager::UnregisterAllBloodSprites() { }
bool GUISpriteManager::CreateCornerHit(CornerHitSprites::Position, float) { return { }; }
bool GUISpriteManager::CreateBlood(BloodSprites::Type, float, float) { return { }; }
void GUISpriteManager::UpdateRelativeHPForCorners(float) { }
void GUISpriteManager::OnCreated() { }
void GUISpriteManager::OnEnabled() { }
void GUISpriteManager::OnFirstRun() { }
void GUISpriteManager::OnDisabled() { }
void GUISpriteManager::OnDestroyed() { }
Task GUISpriteManager::Initialize() { co_return; }
Task GUISpriteManager::Update() { co_return; }
Task GUISpriteManager::BeatHeart(float) { co_return; }
