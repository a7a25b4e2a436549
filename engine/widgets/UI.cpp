#include "engine/widgets/UI.h"
#include "engine/picture/Picture.h"
#include "engine/widgets/UICollider.h"
#include "engine/widgets/UIFocus.h"
#include "engine/widgets/UIHit.h"
#include "engine/widgets/UIPress.h"
#include "engine/widgets/UITree.h"
#include "engine/widgets/UIWidget.h"

SceneObject *UI::GetSelected() { return UIPress::GetSelected(); }
SceneObject *UI::GetFocused() { return UIFocus::Get(); }
void UI::SetFocused(SceneObject *inObject) { UIFocus::Set(inObject); }
void UI::SuggestFocus(SceneObject *inObject) { UIFocus::Suggest(inObject); }

bool UI::GetScreenCenter(std::string_view inName, Vec2 &outPixels)
{
	for (const auto &entry : UITree::Get().m_Colliders)
		if (entry.m_Element->GetObject().GetName() == inName && UIHit::FindCenter(*entry.m_Element, outPixels)) return true;
	return false;
}

bool UI::Click(SceneObject &ioObject)
{
	Vec2 pixels;
	if (!UIHit::FindCenter(ioObject, pixels) || !UIPress::CanClick(ioObject)) return false;
	UIPress(ioObject).Release(true);
	return true;
}

static void AddBounds(Bounds &ioAll, const Pose &inRoot, const SceneObject &inObject, bool inInactiveToo)
{
	for (Component *c : inObject.GetComponents())
		if (const UIWidget *const widget = As<UIWidget>(c))
		{
			const Bounds bounds = widget->GetBounds();
			for (const Vec3 &corner : { bounds.m_Min, bounds.m_Max, Vec3{ bounds.m_Min.x, bounds.m_Max.y, 0 }, Vec3{ bounds.m_Max.x, bounds.m_Min.y, 0 } })
				ioAll.Add(inRoot.ToLocal(inObject.GetPose() * corner));
		}
	for (const SceneObject *child : inObject.GetChildren())
		if (child->IsSwitchedOn() || inInactiveToo) AddBounds(ioAll, inRoot, *child, inInactiveToo);
}

Bounds UI::GetBounds(const SceneObject &inRoot, const SceneObject &inContent, bool inInactiveToo)
{
	Bounds all;
	AddBounds(all, inRoot.GetPose(), inContent, inInactiveToo);
	return all;
}

void UI::MakePixelPerfect(SceneObject &ioObject)
{
	const Vec2 half{ float(Picture::GetWidth()) / 2, float(Picture::GetHeight()) / 2 };
	for (UIWidget *widget : ioObject.GetAllBelow<UIWidget>(EInactive::Include))
	{
		SceneObject &object = widget->GetObject();
		if (widget->GetNaturalSize() != Vec2())
		{
			Vec3 scale = object.GetLocalScale();
			const Vec3 size = object.GetScale();
			if (size.x != 0) scale.x *= std::copysign(std::max(1.0f, std::round(std::abs(size.x))), size.x) / size.x;
			if (size.y != 0) scale.y *= std::copysign(std::max(1.0f, std::round(std::abs(size.y))), size.y) / size.y;
			object.SetLocalScale(scale);
		}
		const Vec3 place = object.GetPosition(), toCorner = object.GetRotation() * (object.GetScale() * widget->GetBounds().m_Min);
		object.SetPosition({ std::round(place.x + toCorner.x + half.x) - half.x - toCorner.x, std::round(place.y + toCorner.y + half.y) - half.y - toCorner.y,
			place.z });
	}
}
