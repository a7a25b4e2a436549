#include "engine/widgets/UITween.h"
#include "engine/core/World.h"
#include "engine/widgets/UIWidget.h"

namespace
{
	enum class EKind : uint8_t { Place, Scale, Turn, Color };

	struct Running
	{
		Ref<SceneObject> m_Object;
		EKind			m_Kind;
		Tween			m_Tween;
	};
}
static std::vector<Running> sRunning;
static const bool sIsAdded = AddFacility(EMoment::Restart, []() { sRunning.clear(); });

static const TweenOptions cHow{ .m_Ease = EEase::OutCubic, .m_Time = ETime::Real };

template <class Begin> static Tween Replace(SceneObject &ioObject, EKind inKind, std::string_view inMessage, Begin inBegin)
{
	std::erase_if(sRunning, [&](Running &ioRunning)
	{
		const bool isReplaced = ioRunning.m_Object == &ioObject && ioRunning.m_Kind == inKind;
		if (isReplaced) ioRunning.m_Tween.Stop();
		return isReplaced || !ioRunning.m_Tween.IsRunning();
	});
	Tween tween = inBegin();
	sRunning.push_back({ &ioObject, inKind, tween });
	if (!inMessage.empty()) tween.OnEnd([&ioObject, message = std::string(inMessage)]() { World::Send(ioObject, message); });
	return tween;
}

Tween UITween::Move(SceneObject &ioObject, float inSeconds, const Vec3 &inLocalPosition, std::string_view inMessage)
{
	return Replace(ioObject, EKind::Place, inMessage, [&]() { return MoveTo(ioObject, inLocalPosition, inSeconds, cHow); });
}

Tween UITween::Scale(SceneObject &ioObject, float inSeconds, const Vec3 &inLocalScale, std::string_view inMessage)
{
	return Replace(ioObject, EKind::Scale, inMessage, [&]() { return ScaleTo(ioObject, inLocalScale, inSeconds, cHow); });
}

Tween UITween::Turn(SceneObject &ioObject, float inSeconds, const Vec3 &inLocalEuler, std::string_view inMessage)
{
	return Replace(ioObject, EKind::Turn, inMessage, [&]() { return TurnTo(ioObject, inLocalEuler, inSeconds, cHow); });
}

Tween UITween::Tint(SceneObject &ioObject, float inSeconds, const Color &inColor, std::string_view inMessage)
{
	UIWidget *const widget = ioObject.GetBelow<UIWidget>(EInactive::Include);
	if (widget == nullptr) return { };
	return Replace(ioObject, EKind::Color, inMessage, [&]() { return FieldTo(*widget, "m_Color", inColor, inSeconds, cHow); });
}
