#include "engine/widgets/UICenterOnChild.h"
#include "engine/widgets/UIDraggablePanel.h"
#include "engine/widgets/UIPanel.h"
#include "engine/widgets/UISpring.h"

COMPONENT(UICenterOnChild, .m_Operations = { OPERATION(UICenterOnChild, Recenter) });

void UICenterOnChild::OnEnabled()
{
	UIDraggablePanel *const panel = GetObject().GetAbove<UIDraggablePanel>();
	if (panel == nullptr) return;
	panel->OnDragFinished.Add(this, &UICenterOnChild::Recenter, ELasts::WhileEnabled);
	panel->GetObject().GetOrAdd<UISpring>().OnFinished.Add(this, [this]() { OnFinished.Raise(); }, ELasts::WhileEnabled);
	Recenter();
}

void UICenterOnChild::Recenter()
{
	UIDraggablePanel *const panel = GetObject().GetAbove<UIDraggablePanel>();
	if (panel == nullptr) return;
	const Pose &space = panel->GetObject().GetPose();
	const Vec2 middle = panel->GetPanel().m_ClipCenter;
	Vec2 shortest{ 1e30f, 0 };
	m_Centered = nullptr;
	for (SceneObject *child : GetObject().GetChildren())
	{
		if (!child->IsSwitchedOn() || child->IsDoomed()) continue;
		const Vec3 at = space.ToLocal(child->GetPosition());
		const Vec2 way = (middle - Vec2{ at.x, at.y }) * panel->m_Ways;
		if (way.GetLength() >= shortest.GetLength()) continue;
		shortest = way;
		m_Centered = child;
	}
	if (!m_Centered) return;
	const Vec3 scale = panel->GetObject().GetLocalScale();
	UISpring::Begin(panel->GetObject(), panel->GetObject().GetLocalPosition() + Vec3{ shortest.x * scale.x, shortest.y * scale.y, 0 }, m_Strength);
}
