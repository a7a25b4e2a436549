// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/presentation/RenderToTextureBase.h"
#include "engine/core/World.h"

void RenderToTextureBase::OnCreated() { }
void RenderToTextureBase::OnEnabled() { }
void RenderToTextureBase::OnDisabled() { }
void RenderToTextureBase::SwitchSourceCameras(bool) { }
SceneObject &RenderToTextureBase::CreatePostProcessGO(std::string_view, float) { return GetObject(); }
void RenderToTextureBase::CreateMeshFilter(SceneObject &, const Camera &, int, int, float, const VertexFunction &, const ColorFunction &, float) { }
void RenderToTextureBase::CreateMeshRenderer(SceneObject &) { }
