#include "engine/widgets/UITapGuard.h"
#include "engine/core/World.h"
#include "engine/widgets/UIHit.h"

struct Tap
{
	int					m_Finger;
	Vec2				m_Place;
	Ref<SceneObject>	m_Hit;
	bool				m_HasHit;											///< What it has hit may be destroyed by now
	double				m_At;												///< When it was last seen, in real time
};
static std::vector<Tap> sTaps;
static const bool sIsAdded = AddFacility(EMoment::Restart, []() { sTaps.clear(); });

static bool HasChanged(const Tap &inTap)
{
	const SceneObject *const hit = UIHit::FindTouched(inTap.m_Place);
	return inTap.m_HasHit? inTap.m_Hit != hit || hit == nullptr : hit != nullptr;
}

bool UITapGuard::IsMeant(const Touch &inTouch)
{
	const double now = Clock::SinceStart();
	std::erase_if(sTaps, [now](const Tap &inTap) { return inTap.m_At + cQuick < now; });
	const auto isSamePlace = [&inTouch](const Tap &inTap) { return (inTap.m_Place - inTouch.m_Position).GetLength() < UIHit::GetFingertip(); };
	const auto before = std::ranges::find_if(sTaps, isSamePlace);
	if (before != sTaps.end() && HasChanged(*before))
	{
		before->m_Finger = inTouch.m_Finger;
		before->m_At = now;
		return false;
	}
	Forget(inTouch.m_Finger);
	SceneObject *const hit = UIHit::FindTouched(inTouch.m_Position);
	sTaps.push_back({ inTouch.m_Finger, inTouch.m_Position, hit, hit != nullptr, now });
	return true;
}

void UITapGuard::Follow(const Touch &inTouch)
{
	for (Tap &tap : sTaps)
		if (tap.m_Finger == inTouch.m_Finger)
		{
			tap.m_Place = inTouch.m_Position;
			tap.m_At = Clock::SinceStart();
		}
}

void UITapGuard::Forget(int inFinger) { std::erase_if(sTaps, [inFinger](const Tap &inTap) { return inTap.m_Finger == inFinger; }); }
