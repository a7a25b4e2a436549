#include "engine/harness/Steering.h"
#include "engine/core/Clock.h"
#include "engine/input/Input.h"
#include "engine/picture/Camera.h"
#include <stdexcept>

static const Camera &GetCamera()
{
	const Camera *const camera = Camera::GetMain();
	if (camera == nullptr) throw std::runtime_error("there is no main camera");
	return *camera;
}

static Vec2 ToView(const Vec3 &inDirection)
{
	return { ToDegrees(std::atan2(inDirection.x, inDirection.z)), -ToDegrees(std::atan2(inDirection.y, std::hypot(inDirection.x, inDirection.z))) };
}
const Vec3 &GetEyes() { return GetCamera().GetObject().GetPosition(); }
Vec2 GetView() { return ToView(GetCamera().GetObject().GetForward()); }
Vec2 GetViewOf(const Vec3 &inPoint) { return ToView(inPoint - GetEyes()); }

float Steering::Axis::GetPush(float inFrom, float inTo)
{
	m_Response += m_LastPush * SignedAngle(inFrom - m_LastView);
	m_Effort += m_LastPush * m_LastPush;
	if (std::abs(m_Response) > 1e-3f * m_Effort) m_DegreesPerPixel = m_Response / m_Effort;
	m_LastView = inFrom;
	// Pixels. An enemy's blow may turn the view and spoil the measurement. Without a limit, the view could then spin on
	static constexpr float cLongest = 1000;
	return m_LastPush = std::clamp(SignedAngle(inTo - inFrom) / m_DegreesPerPixel, -cLongest, cLongest);
}

void Steering::PushTo(const Vec2 &inView)
{
	// Seconds between two movements of the mouse. A game may spread a movement over some frames, so at high frame rates the next movement would come before the
	// view has turned
	constexpr double cHandPause = 0.015;
	if (Clock::SinceStart() - m_LastTime < cHandPause) return;
	m_LastTime = Clock::SinceStart();
	const Vec2 from = GetView();
	const float right = m_Yaw.GetPush(from.x, inView.x);
	Input::Play::MoveMouse({ right, m_Pitch.GetPush(from.y, inView.y) });
}
