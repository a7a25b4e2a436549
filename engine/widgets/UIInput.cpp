#include "engine/widgets/UIInput.h"
#include "engine/core/World.h"
#include "engine/input/DeviceInUse.h"
#include "engine/picture/Picture.h"
#include "engine/widgets/UIControl.h"
#include "engine/widgets/UIFocus.h"
#include "engine/widgets/UIHit.h"
#include "engine/widgets/UIPress.h"
#include "engine/widgets/UITapGuard.h"
#include <optional>
#include <utility>

struct Finger
{
	int					m_Number;
	UIPress				m_Press;
	Ref<UIControl>		m_Dragger;
	Vec2				m_Start;											///< In pixels
	Vec3				m_Place;											///< The finger's last position, in world space
	bool				m_IsDrag = false;
};
static std::vector<Finger> sFingers;
static Ref<SceneObject> sHovered;
static std::optional<Vec2> sLastCursor;

SceneObject *UIInput::GetHovered() { return sHovered.Get(); }

static void Forget()
{
	sFingers.clear();
	sLastCursor.reset();
}
static const bool sIsAdded = AddFacility(EMoment::Restart, &Forget);

/// Finds the first live control, from the object upwards, for which inTakes is true
template <class Takes> static UIControl *FindTaker(const SceneObject *inObject, Takes &&inTakes)
{
	for (const SceneObject *at = inObject; at != nullptr; at = at->GetParent())
		for (Component *c : at->GetComponents())
			if (UIControl *const control = As<UIControl>(c); control != nullptr && control->IsLive() && inTakes(*control)) return control;
	return nullptr;
}

static void Begin(const Touch &inTouch)
{
	Vec3 place;
	SceneObject *const object = UIHit::FindTouched(inTouch.m_Position, &place);
	if (object == nullptr) return;
	const Ref<UIControl> dragger = FindTaker(object, [](const UIControl &inControl) { return inControl.TakesDrags(); });
	const UIPress press(*object);
	sFingers.push_back({ inTouch.m_Finger, press, dragger, inTouch.m_Position, place });
	if (dragger && press.GetObject() != nullptr) dragger->OnHeld(*press.GetObject(), true, place);
}

static void Move(Finger &ioFinger, const Touch &inTouch)
{
	const Vec3 before = ioFinger.m_Place;
	ioFinger.m_Place += Vec3{ inTouch.m_Delta.x, inTouch.m_Delta.y, 0 };
	Vec2 way = inTouch.m_Delta;
	if (!ioFinger.m_IsDrag)
	{
		const float slack = (ioFinger.m_Dragger? ioFinger.m_Dragger->GetSlack() : UIControl::cSlack) * float(Picture::GetHeight());
		if (!ioFinger.m_Dragger && !ioFinger.m_Press.TakesDrags()) return;
		way = inTouch.m_Position - ioFinger.m_Start;
		if (way.GetLength() <= slack) return;
		ioFinger.m_IsDrag = true;
		UITapGuard::Forget(ioFinger.m_Number);
	}
	if (way == Vec2()) return;
	if (ioFinger.m_Dragger) ioFinger.m_Dragger->OnDragged(ioFinger.m_Place, before);
	ioFinger.m_Press.Drag(way);
}

static void End(Finger inFinger, const Touch &inTouch)
{
	const SceneObject *const object = inFinger.m_Press.GetObject();
	const bool isClick = inTouch.m_Phase == ETouch::Ended && !inFinger.m_IsDrag && object != nullptr && UIHit::FindTouched(inTouch.m_Position) == object;
	if (inFinger.m_Dragger && object != nullptr) inFinger.m_Dragger->OnHeld(*inFinger.m_Press.GetObject(), false, inFinger.m_Place);
	if (inFinger.m_Dragger && inFinger.m_IsDrag)
	{
		UIFocus::YieldToScrolling();
		inFinger.m_Dragger->OnDragEnded();
	}
	inFinger.m_Press.Release(isClick);
}

// ---- The mouse without a pressed button

static void Point()
{
	static constexpr uint64_t cPause = 8;							// Frames between two looks at what is below a resting cursor, since things may move there
	Vec2 cursor;
	if (!Input::GetCursor(cursor))
	{
		sHovered = nullptr;
		sLastCursor.reset();
		return;
	}
	const std::optional<Vec2> before = std::exchange(sLastCursor, cursor);
	const bool hasMoved = before && before != cursor;				// A cursor that has only appeared doesn't take the focus from the keys
	if (hasMoved && DeviceInUse::IsMouse()) UIFocus::YieldToPointer();
	if (before != cursor || Clock::Frame() % cPause == 0) sHovered = UIHit::FindAt(cursor);
	const float wheel = Input::GetWheel();
	if (wheel == 0) return;
	UIFocus::YieldToScrolling();
	FindTaker(sHovered.Get(), [wheel](UIControl &ioControl) { return ioControl.TurnWheel(wheel); });
}

void UIInput::Step()
{
	Point();
	if (Input::IsCursorLocked()) UITapGuard::NoteAim();
	for (const Touch &touch : Input::GetTouches())
	{
		auto isSame = [&](const Finger &inFinger) { return inFinger.m_Number == touch.m_Finger; };
		if (touch.m_Phase == ETouch::Began)
		{
			std::erase_if(sFingers, isSame);						// Removes a finger that an exception has left in the list
			const bool isMeant = UITapGuard::IsMeant(touch);
			UIFocus::YieldToPointer();
			if (isMeant) Begin(touch);
			continue;
		}
		UITapGuard::Follow(touch);
		const auto finger = std::find_if(sFingers.begin(), sFingers.end(), isSame);
		if (finger == sFingers.end()) continue;
		Move(*finger, touch);
		if (touch.m_Phase < ETouch::Ended) continue;
		const Finger ended = *finger;
		sFingers.erase(finger);
		End(ended, touch);
	}
	UIFocus::Step();
}
