#include "tests/engine/widgets/WidgetsTest.h"
#include "engine/widgets/UITween.h"

COMPONENT(WidgetEar, .m_Operations = { OPERATION(WidgetEar, OnPress), OPERATION(WidgetEar, OnDrag), OPERATION(WidgetEar, OnClick),
	OPERATION(WidgetEar, OnValue), OPERATION(WidgetEar, OnTick),
	OPERATION(WidgetEar, OnSent), OPERATION(WidgetEar, OnArrived), OPERATION(WidgetEar, SlideTo), OPERATION(WidgetEar, Forget),
	OPERATION(WidgetEar, SetSpeed) });
COMPONENT(WidgetClickEar, .m_Operations = { OPERATION(WidgetClickEar, OnClick), OPERATION(WidgetClickEar, LockCursor) });

void WidgetEar::SlideTo(float inX) { UITween::Move(GetObject(), 0.4f, { inX, 0, 0 }, "OnArrived"); }

std::string WidgetsTest::Wrap(const std::string &inObjects)
{
	return "<use template=\"Interface/Root\"><inside path=\"Camera/Anchor\">\n" + inObjects + "\n</inside></use>";
}

void WidgetsTest::Show(const std::string &inObjects) { Scene(Wrap(inObjects)); }
