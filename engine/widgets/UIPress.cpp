#include "engine/widgets/UIPress.h"
#include "engine/core/World.h"
#include "engine/widgets/UICollider.h"
#include "engine/widgets/UIControl.h"

static Ref<SceneObject> sSelected;
SceneObject *UIPress::GetSelected() { return sSelected.Get(); }

static bool HasOperation(const SceneObject &inObject, std::string_view inName)
{
	return std::any_of(inObject.GetComponents().begin(), inObject.GetComponents().end(),
		[inName](const Component *inC) { return inC->GetClass().FindOperation(inName) != nullptr; });
}

/// Calls inCall for all controls of the object. Any of them may switch off or destroy the others
template <class Call> static void TellControls(const SceneObject &inObject, Call &&inCall)
{
	std::vector<Ref<UIControl>> controls;
	for (Component *c : inObject.GetComponents())
		if (UIControl *const control = As<UIControl>(c)) controls.push_back(control);
	for (const Ref<UIControl> &control : controls)
		if (UIControl *const c = control.Get(); c != nullptr && c->GetObject().IsActive())
			try { inCall(*c); }
			catch (...) { LogException(c, "touch"); }
}

bool UIPress::LetsClicksPass(const SceneObject &inObject)
{
	for (Component *c : inObject.GetComponents())
		if (const UIControl *const control = As<UIControl>(c); control != nullptr && !control->LetsClicksPass()) return false;
	return true;
}

bool UIPress::CanClick(const SceneObject &inObject)
{
	if (!LetsClicksPass(inObject)) return false;
	for (Component *c : inObject.GetComponents())
		if (const UIControl *const control = As<UIControl>(c); control != nullptr && control->TakesFocus()) return true;
	return HasOperation(inObject, "OnClick");
}

UIPress::UIPress(SceneObject &inObject) : m_Object(&inObject)
{
	sSelected = m_Object;
	TellControls(inObject, [](UIControl &ioControl) { ioControl.OnPressed(true); });
	if (m_Object) World::SendValue(*m_Object, "OnPress", true);
}

bool UIPress::TakesDrags() const { return m_Object && HasOperation(*m_Object, "OnDrag"); }
void UIPress::Drag(const Vec2 &inPixels) { if (m_Object) World::SendValue(*m_Object, "OnDrag", inPixels); }

void UIPress::Release(bool inIsClick)
{
	if (!m_Object) return;
	sSelected = m_Object;
	TellControls(*m_Object, [](UIControl &ioControl) { ioControl.OnPressed(false); });
	if (m_Object) World::SendValue(*m_Object, "OnPress", false);
	if (!inIsClick || !m_Object || !m_Object->IsActive() || !LetsClicksPass(*m_Object)) return;
	if (const UICollider *const collider = m_Object->Get<UICollider>(); collider != nullptr && !collider->m_TakesClicks) return;
	TellControls(*m_Object, [](UIControl &ioControl) { ioControl.OnClicked(); });
	if (m_Object) World::Send(*m_Object, "OnClick");
}
