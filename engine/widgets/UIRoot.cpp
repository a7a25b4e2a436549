#include "engine/widgets/UIRoot.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Picture.h"
#include "engine/widgets/UIButton.h"
#include "engine/widgets/UICheckBox.h"
#include "engine/widgets/UIInput.h"
#include "engine/widgets/UITree.h"

COMPONENT(UIRoot);
// Runs before most other components, which need the fitted camera and the latest presses
COMPONENT(UICamera, .m_Priority = -100);

void UIRoot::OnEnabled()
{
	UITree::GetRoots().push_back(this);
	MarkTreeChanged();
}

void UIRoot::OnDisabled()
{
	std::erase(UITree::GetRoots(), this);
	MarkTreeChanged();
}

static std::vector<UICamera *> sCameras;
UICamera *UICamera::GetMain() { return sCameras.empty()? nullptr : sCameras.front(); }
const std::vector<UICamera *> &UICamera::GetAll() { return sCameras; }

void UICamera::OnCreated()
{
	Camera &camera = GetCamera();
	const UIRoot *const root = GetObject().GetAbove<UIRoot>();
	if (camera.m_Layers == ~0u && root != nullptr) camera.m_Layers = 1u << root->GetObject().GetLayer();
	Fit();
}
void UICamera::OnEnabled() { sCameras.push_back(this); }
void UICamera::OnDisabled() { std::erase(sCameras, this); }

void UICamera::OnFrame()
{
	Fit();
	if (sCameras.front() == this) UIInput::Step();
}

void UICamera::OnLate()
{
	if (sCameras.front() != this) return;
	UIButton::ShowAll();
	UICheckBox::ShowAll();
}

void UICamera::Fit() { GetCamera().m_OrthoHeight = float(Picture::GetHeight()); }
Camera &UICamera::GetCamera() const { return GetObject().GetOrAdd<Camera>(); }

static Vec3 GetMiddle() { return { float(Picture::GetWidth()) / 2, float(Picture::GetHeight()) / 2, 0 }; }
Vec3 UICamera::ToWorld(const Vec2 &inPixels) const { return GetObject().GetPose() * (Vec3{ inPixels.x, inPixels.y, 0 } - GetMiddle()); }

Vec2 UICamera::ToPixels(const Vec3 &inPlace) const
{
	const Vec3 pixels = GetObject().GetPose().ToLocal(inPlace) + GetMiddle();
	return { pixels.x, pixels.y };
}
