#include "engine/widgets/UISpring.h"
#include "engine/core/Clock.h"
#include "engine/widgets/UIDraggablePanel.h"

COMPONENT(UISpring);

UISpring &UISpring::Begin(SceneObject &ioObject, const Vec3 &inTarget, float inStrength)
{
	if (UIDraggablePanel *const panel = ioObject.Get<UIDraggablePanel>()) panel->Stop();
	UISpring &spring = ioObject.GetOrAdd<UISpring>();
	spring.m_Target = inTarget;
	spring.m_Strength = inStrength;
	spring.SetEnabled(true);
	return spring;
}

void UISpring::OnFrame()
{
	static constexpr float cNearEnough = 0.3f;
	const Vec3 at = Lerp(GetObject().GetLocalPosition(), m_Target, GetApproach(m_Strength, float(Clock::SteadyDelta())));
	const bool isThere = GetDistance(at, m_Target) < cNearEnough;
	GetObject().SetLocalPosition(isThere? m_Target : at);
	if (!isThere) return;
	SetEnabled(false);
	OnFinished.Raise();
}
