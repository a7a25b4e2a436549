#include "engine/widgets/UIHit.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Picture.h"
#include "engine/widgets/UICollider.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UITree.h"

static bool Contains(const UICollider &inCollider, const Vec3 &inPlace)
{
	const Pose &pose = inCollider.GetObject().GetPose();
	if (pose.m_Scale.x == 0 || pose.m_Scale.y == 0) return false;
	const Bounds bounds = inCollider.GetBounds();
	const Vec3 point = pose.ToLocal(Vec3{ inPlace.x, inPlace.y, pose.m_Position.z });
	return point.x >= bounds.m_Min.x && point.x <= bounds.m_Max.x && point.y >= bounds.m_Min.y && point.y <= bounds.m_Max.y;
}

using Entry = UITree::Entry<UICollider>;

static bool Sees(const Camera &inCamera, const Entry &inEntry)
{
	const float depth = inEntry.m_Element->GetObject().GetPosition().z - inCamera.GetObject().GetPosition().z;
	return (inCamera.m_Layers >> inEntry.GetLayer() & 1) != 0 && depth >= inCamera.m_Near && depth <= inCamera.m_Far;
}

SceneObject *UIHit::FindAt(const Vec2 &inPixels, Vec3 *outPlace)
{
	static std::vector<const UICamera *> cameras;					// It keeps its memory
	cameras.clear();
	auto comesBefore = [](const UICamera *inA, const UICamera *inB) { return inA->GetCamera().m_Order > inB->GetCamera().m_Order; };
	for (const UICamera *camera : UICamera::GetAll()) cameras.insert(std::upper_bound(cameras.begin(), cameras.end(), camera, comesBefore), camera);
	const UITree &tree = UITree::Get();
	for (const UICamera *camera : cameras)
	{
		const Vec3 place = camera->ToWorld(inPixels);
		for (size_t i = tree.m_Colliders.size(); i-- > 0; )
		{
			const Entry &entry = tree.m_Colliders[i];
			if (!entry.m_Element->IsLive() || !tree.IsOn(entry.m_Panel) || !Sees(camera->GetCamera(), entry) || !Contains(*entry.m_Element, place) || !tree.IsInClip(entry.m_Panel, place)) continue;
			if (outPlace != nullptr) *outPlace = place;
			return &entry.m_Element->GetObject();
		}
	}
	return nullptr;
}

bool UIHit::FindCenter(const UICollider &inCollider, Vec2 &outPixels)
{
	const SceneObject &object = inCollider.GetObject();
	const Vec3 center = object.GetPose() * inCollider.GetBounds().GetCenter();
	for (const UICamera *camera : UICamera::GetAll())
	{
		outPixels = camera->ToPixels(center);
		if (outPixels.x < 0 || outPixels.y < 0 || outPixels.x >= float(Picture::GetWidth()) || outPixels.y >= float(Picture::GetHeight())) continue;
		const SceneObject *const hit = FindAt(outPixels);
		if (hit != nullptr && hit->IsBelow(object)) return true;
	}
	return false;
}

bool UIHit::FindCenter(const SceneObject &inObject, Vec2 &outPixels)
{
	const UICollider *const collider = inObject.Get<UICollider>();
	return collider != nullptr && FindCenter(*collider, outPixels);
}
