#include "engine/picture/Camera.h"
#include "engine/picture/Picture.h"

COMPONENT(Camera);

static std::vector<Camera *> sCameras;
const std::vector<Camera *> &Camera::GetAll() { return sCameras; }

void Camera::OnEnabled() { sCameras.push_back(this); }
void Camera::OnDisabled() { std::erase(sCameras, this); }

Camera *Camera::GetMain()
{
	for (Camera *camera : sCameras)
		if (camera->GetObject().GetTag() == "MainCamera") return camera;
	return nullptr;
}

Vec2 Camera::GetSize() const
{
	return m_Target? Vec2{ float(m_Target->GetWidth()), float(m_Target->GetHeight()) } : Vec2{ float(Picture::GetWidth()), float(Picture::GetHeight()) };
}

float Camera::GetAspect() const
{
	const Vec2 size = GetSize();
	return size.x / std::max(size.y, 1.0f);
}

Vec2 Camera::GetSlopes() const
{
	const float up = m_OrthoHeight > 0? m_OrthoHeight / 2 : std::tan(ToRadians(m_FieldOfView / 2));
	return { up * GetAspect(), up };
}

Vec3 Camera::WorldToScreen(const Vec3 &inPoint) const
{
	const Pose &pose = GetObject().GetPose();
	const Vec3 seen = pose.m_Rotation.GetInverse() * (inPoint - pose.m_Position);
	const Vec2 slopes = GetSlopes(), size = GetSize();
	const float depth = m_OrthoHeight > 0? 1 : std::abs(seen.z) > cNear? seen.z : cNear;
	return { (seen.x / (slopes.x * depth) + 1) / 2 * size.x, (seen.y / (slopes.y * depth) + 1) / 2 * size.y, seen.z };
}

Vec3 Camera::ScreenToWorld(const Vec3 &inPixels) const
{
	const Vec2 slopes = GetSlopes(), size = GetSize();
	const float depth = m_OrthoHeight > 0? 1 : inPixels.z;
	const Pose &pose = GetObject().GetPose();
	return pose.m_Position + pose.m_Rotation * Vec3{ (inPixels.x / size.x * 2 - 1) * slopes.x * depth, (inPixels.y / size.y * 2 - 1) * slopes.y * depth,
		inPixels.z };
}

Vec3 Camera::GetDirection(const Vec2 &inPixels) const
{
	if (m_OrthoHeight > 0) return GetObject().GetForward();
	return (ScreenToWorld({ inPixels.x, inPixels.y, 1 }) - GetObject().GetPosition()).GetNormalized();
}
