// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/presentation/RenderToTextureBulletTime.h"
#include "engine/core/World.h"

COMPONENT(CameraGameBulletTime);
COMPONENT(RenderToTextureBulletTime);

void CameraGameBulletTime::OnCreated() { }
void CameraGameBulletTime::OnEnabled() { }
void CameraGameBulletTime::OnDisabled() { }
Task CameraGameBulletTime::Enable() { co_return; }
Task CameraGameBulletTime::Disable() { co_return; }
void CameraGameBulletTime::Cancel() { }

Vec2 RenderToTextureBulletTime::TransformVertex(float, float) { return { }; }
Color RenderToTextureBulletTime::GetColorFromPosition(float, float) { return { }; }
void RenderToTextureBulletTime::OnEnabled() { }
void RenderToTextureBulletTime::OnDisabled() { }
void RenderToTextureBulletTime::CreateTargetTexture() { }
void RenderToTextureBulletTime::CreatePostProcessCamera() { }
void RenderToTextureBulletTime::CreatePostProcessObject() { }
